#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"

namespace engine {

/** Any value between the two. In files one number can stand for both. */
struct Range {
    float Least = 0, Most = 0;
    float Pick() const;
};
template <>
struct JsonForm<Range> {
    static void Read(const json::value& from, Range& into);
};

/**
 * Small pictures that fly about: confetti, hearts, sparks. They start anywhere in the element and are made in the
 * canvas' units and seconds of game time. With an Attractor all of them end there.
 */
class Particles : public Graphic {
  public:
    Field<Ref<engine::Sprite>> Sprite{this};
    bool PlayOnEnable = true;
    /** At once, at the beginning. */
    int Burst = 0;
    /** A second, while it goes on. */
    float Rate = 0;
    /** How long new ones come; below 0 until Stop. */
    float Duration = 1;

    Range Lifetime{1, 1.5f};
    Range Speed{200, 400};
    /** Degrees, counter-clockwise from the right. */
    Range Direction{0, 360};
    Vec2 Gravity;
    /** Width at the beginning, and which part of it is left at the end. */
    Range Width{20, 40};
    float EndScale = 1;
    /** Degrees a second; those that turn begin at any Angle. */
    Range Spin, Angle{0, 360};
    /** Each has one of these. */
    std::vector<engine::Color> Colors;
    /** The part of its life in which it fades away. */
    float FadeOut = 0.3f;
    Ref<Element> Attractor;

    void Play();
    /** No new ones; those that fly go on. */
    void Stop() { isPlaying_ = false; }
    /** While new ones can come, too. */
    bool IsAlive() const { return isPlaying_ || !flying_.empty(); }

    Particles() { TakesPointer.SetQuietly(false); }
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void Paint(Painter& painter, Element& element) override;

  private:
    struct Particle {
        Vec2 Place, Velocity;
        float Age, Lifetime, Width, Angle, Spin;
        engine::Color Color;
    };
    void Emit(int count);

    std::vector<Particle> flying_;
    bool isPlaying_ = false;
    float time_ = 0;
    /** How much of the next one is due. */
    float due_ = 0;
};
BOOST_DESCRIBE_STRUCT(Particles, (Graphic),
                      (Sprite, PlayOnEnable, Burst, Rate, Duration, Lifetime, Speed, Direction, Gravity, Width,
                       EndScale, Spin, Angle, Colors, FadeOut, Attractor))

}  // namespace engine
