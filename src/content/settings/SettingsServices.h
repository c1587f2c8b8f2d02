#pragma once

#include "content/settings/SettingsModel.h"
#include "framework/services/ServiceModule.h"

/** Services that the player's settings control. The settings themselves are saved elsewhere. */
namespace game {

/** In decibels. The quietest value that sliders offer means silence. */
class IAudioVolumeService {
  public:
    virtual ~IAudioVolumeService() = default;
    virtual float MinVolumeValue() const = 0;
    virtual float MaxVolumeValue() const = 0;
    virtual void SetMusicVolume(float volume) = 0;
    virtual void SetSoundsVolume(float volume) = 0;
};

class AudioVolumeService : public IAudioVolumeService {
  public:
    float MinVolumeValue() const override { return -35; }
    float MaxVolumeValue() const override { return 0; }
    void SetMusicVolume(float volume) override;
    void SetSoundsVolume(float volume) override;
};

class IVibrationsService {
  public:
    virtual ~IVibrationsService() = default;
    virtual bool AreVibrationsEnabled() const = 0;
    virtual void ToggleVibrations(bool isActive) = 0;
    /** Does nothing while vibrations are off, as they are at first. */
    virtual void Vibrate() = 0;
};

class VibrationsService : public IVibrationsService {
  public:
    bool AreVibrationsEnabled() const override { return areVibrationsEnabled_; }
    void ToggleVibrations(bool isActive) override { areVibrationsEnabled_ = isActive; }
    void Vibrate() override;

  private:
    bool areVibrationsEnabled_ = false;
};

using AudioVolumeServiceInitializer = ServiceModule<IAudioVolumeService, AudioVolumeService>;
using VibrationsServiceInitializer = ServiceModule<IVibrationsService, VibrationsService>;

/** The services and the letters of a text follow the player's settings. */
void ApplySettings(SettingsModel& settings, Connections& connections);

}  // namespace game
