#pragma once

#include "engine/core/Task.h"
#include "engine/sound/AudioClip.h"
#include "framework/services/Modules.h"

namespace game {

/** Changes the player's voice: records it, and has it spoken anew by a server. */
class IV2VService {
  public:
    virtual ~IV2VService() = default;
    virtual bool IsRecording() const = 0;
    virtual bool IsProcessingAudio() const = 0;
    virtual void StartRecord() = 0;
    /** The new voice; none without a recording, and whenever something went wrong, which is logged. */
    virtual Task<Ref<AudioClip>> StopRecord() = 0;
};

class V2VService : public IV2VService, public std::enable_shared_from_this<V2VService> {
  public:
    static constexpr auto UPLOAD_FILE_NAME = "upload.wav", DOWNLOAD_FILE_NAME = "download.mp3";

    /** The address may hold a key: nobody is told what stands behind its "?". */
    explicit V2VService(std::string urlToProcessAudio) : urlToProcessAudio_(std::move(urlToProcessAudio)) {}

    bool IsRecording() const override { return isRecording_; }
    bool IsProcessingAudio() const override { return isProcessingAudio_; }
    void StartRecord() override;
    Task<Ref<AudioClip>> StopRecord() override;

  private:
    Task<Ref<AudioClip>> SendAudioToProcess(Ref<AudioClip> clip);

    const std::string urlToProcessAudio_;
    bool isRecording_ = false, isProcessingAudio_ = false;
};

class V2VServiceInitializer : public Component, public IInitializable, public IShutdowneable {
  public:
    void Init() override;
    void Shutdown() override;
};

}  // namespace game
