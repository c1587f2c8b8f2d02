/*
 * Simulates and draws short-lived pictures in an element. Play resets the clocks and emits the
 * burst; OnUpdate then moves and ages what flies, drops what has outlived its Lifetime and emits
 * more at Rate while playing goes on. Paint works from the same list and changes nothing in it:
 * size, fade and the pull towards the Attractor follow from the share of life spent.
 */
#include "engine/ui/Particles.h"

#include "engine/core/Ambience.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace engine {

REGISTER_COMPONENT(Particles)

/** More would only be noise. */
static constexpr size_t MOST = 1000;

float Range::Pick() const { return Least + (Most - Least) * static_cast<float>(Random::Part()); }

void JsonForm<Range>::Read(const json::value& from, Range& into) {
    Vec2 ends;
    ReadJson(from, ends);
    into = {ends.X, ends.Y};
}

void Particles::OnEnable() {
    Graphic::OnEnable();
    if (PlayOnEnable) Play();
}

void Particles::OnDisable() {
    Graphic::OnDisable();
    isPlaying_ = false;
    flying_.clear();
}

void Particles::Play() {
    isPlaying_ = true;
    time_ = due_ = 0;
    Emit(Burst);
}

void Particles::Emit(int count) {
    const Element* const element = Element::On(Object());
    if (!element) return;
    const Rect area = element->LocalRect();
    for (int i = 0; i < count && flying_.size() < MOST; ++i) {
        const float direction = Direction.Pick() * std::numbers::pi_v<float> / 180;
        Particle particle{};
        particle.Place = area.Min + area.Size() * Vec2(Range{0, 1}.Pick(), Range{0, 1}.Pick());
        particle.Velocity = Vec2(std::cos(direction), std::sin(direction)) * Speed.Pick();
        // Paint divides by Lifetime, so it must stay above 0.
        particle.Lifetime = std::max(0.01f, Lifetime.Pick());
        particle.Width = Width.Pick();
        particle.Angle = Spin.Most == Spin.Least ? 0 : Angle.Pick();
        particle.Spin = Spin.Pick();
        if (!Colors.empty()) particle.Color = Colors[Random::Between(0, static_cast<int>(Colors.size()) - 1)];
        flying_.push_back(particle);
    }
}

void Particles::OnUpdate() {
    if (!IsAlive()) return;
    const float delta = static_cast<float>(Duration < 0 ? Ambience::Pass(0, 0) : Time::Delta());
    for (Particle& particle : flying_) {
        particle.Age += delta;
        particle.Velocity += Gravity * delta;
        particle.Place += particle.Velocity * delta;
        particle.Angle += particle.Spin * delta;
    }
    std::erase_if(flying_, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });
    if (isPlaying_) {
        time_ += delta;
        if (Duration >= 0 || !Ambience::Rests()) due_ += Rate * delta;
        // The fraction is carried over: at Rate 30 and 0.016 seconds a frame, 0.48 is due each
        // time; the third frame reaches 1.44, emits one and keeps 0.44.
        const float ready = std::floor(due_);
        due_ -= ready;
        // Capped before the cast, since converting a float too large for int is undefined.
        Emit(static_cast<int>(std::min(ready, static_cast<float>(MOST))));
        if (Duration >= 0 && time_ >= Duration) isPlaying_ = false;
    }
    // Also runs in the frame that removes the last particle, so that its picture goes away.
    Repaint();
}

void Particles::Paint(Painter& painter, Element& element) {
    const engine::Sprite* const sprite = Sprite->Get();
    const Texture* const texture = sprite ? sprite->Texture.Get() : nullptr;
    const Rect uv = texture ? sprite->Uv() : Rect();
    const float ratio = texture ? sprite->Size().Y / sprite->Size().X : 1;
    const Vec2 goal = Attractor ? element.Object().ToWorld().Inverse() * Attractor->Bounds().Center() : Vec2();
    for (const Particle& particle : flying_) {
        const float age = particle.Age / particle.Lifetime;
        // It leaves slowly and arrives fast.
        const Vec2 place = Attractor ? particle.Place + (goal - particle.Place) * (age * age * age) : particle.Place;
        // Halved because the corners run from -1 to 1: Width 40 with EndScale 0.5 at half its life
        // gives 15, a picture 30 wide.
        const float scale = particle.Width * (1 + (EndScale - 1) * age) / 2;
        const Affine turned = Affine::Of(place, particle.Angle, {scale, scale * ratio});
        // With FadeOut 0.3 a particle keeps its full alpha until 0.7 of its life; at 0.85 it has
        // 0.15 / 0.3 = half.
        const float fade = FadeOut > 0 ? std::min(1.0f, (1 - age) / FadeOut) : 1;
        painter.Quad(texture, {turned * Vec2(-1, -1), turned * Vec2(-1, 1), turned * Vec2(1, 1), turned * Vec2(1, -1)},
                     uv, particle.Color.WithAlpha(particle.Color.A * fade));
    }
}

}  // namespace engine
