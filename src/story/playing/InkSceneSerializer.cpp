#include "story/playing/InkSceneSerializer.h"

#include "framework/files/FileManager.h"
#include "framework/files/PackageFileSystems.h"
#include "framework/services/ServiceModule.h"
#include "story/playing/InkUtils.h"

namespace game {

Task<Bytes> InkSceneSerializer::Serialize(DataView value, CancellationToken) {
    co_return std::make_shared<std::string>(value.As<std::shared_ptr<RuntimeScene>>()->FileText());
}

Task<std::any> InkSceneSerializer::Deserialize(DataType, Bytes bytes, std::string uri, CancellationToken) {
    co_return std::any(InkUtils::CompileSceneFile(*bytes, uri));
}

/** Lets the file manager read ink files. */
class InkFilesInitializer : public Component, public IInitializable {
  public:
    void Init() override {
        LogLifeCycle(*this, "Init");
        const auto files = Locator::Get<IFileManager>();
        const auto serializer = std::make_shared<InkSceneSerializer>();
        files->RegisterProtocol("localInk://", serializer, std::make_shared<LocalFileSystem>());
        files->RegisterProtocol("androidInk://", serializer, std::make_shared<AndroidFileSystem>("file://"));
    }
};
REGISTER_COMPONENT(InkFilesInitializer)

}  // namespace game
