// Lets the game's own readers judge the season. Each problem is one line.
//
//   season-check story ROOT-TEXT NAME FILE...      NAME is what INCLUDE lines call a file; prints NAME:line: text
//   season-check skeletons ATLAS SKELETON...       all on the pages of one atlas
//   season-check files                             prints the names under which the game looks for data files
#include <algorithm>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "content/data/DataFilePaths.h"
#include "ink/Compiler.h"
#include "skeleton/FileError.h"
#include "skeleton/ReadSkeleton.h"

namespace {

std::string Read(const std::string& path) {
    std::ifstream in(path, std::ios::binary);
    std::ostringstream text;
    text << in.rdbuf();
    if (!in) throw std::runtime_error(path + ": cannot be read");
    return text.str();
}

class Files : public ink::IncludeHandler {
  public:
    explicit Files(const std::vector<std::string>& arguments) {
        for (size_t i = 0; i + 1 < arguments.size(); i += 2) paths_[arguments[i]] = arguments[i + 1];
    }
    std::string Load(const std::string& name) override {
        auto path = paths_.find(name);
        if (path == paths_.end()) throw std::runtime_error("There is no story file " + name);
        return Read(path->second);
    }

  private:
    std::map<std::string, std::string> paths_;
};

int CheckStory(const std::string& root, const std::vector<std::string>& files) {
    Files includes(files);
    int found = 0;
    for (const ink::Problem& problem : ink::Compile(root, includes).Problems) {
        if (problem.What == ink::Problem::Kind::Note) continue;
        std::cout << problem.File << ":" << problem.Line << ": " << problem.Text << "\n";
        ++found;
    }
    return found ? 1 : 0;
}

int CheckSkeletons(const std::string& atlasPath, const std::vector<std::string>& skeletons) {
    skeleton::Atlas atlas(atlasPath, Read(atlasPath), {});
    int found = 0;
    for (const std::string& path : skeletons) {
        for (const std::string& remark : skeleton::ReadSkeleton(path, Read(path), atlas, 0.01f)->Remarks) {
            std::cout << path << ":1: " << remark << "\n";
            ++found;
        }
    }
    return found ? 1 : 0;
}

int PrintFiles() {
    for (const std::string& name : game::DataFilePaths::Known()) std::cout << name << "\n";
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string> rest(arguments + std::min(count, 3), arguments + count);
    std::string kind = count > 2 ? arguments[1] : "";
    try {
        if (count == 2 && std::string(arguments[1]) == "files") return PrintFiles();
        if (kind == "story") return CheckStory(arguments[2], rest);
        if (kind == "skeletons") return CheckSkeletons(arguments[2], rest);
    } catch (const std::exception& error) {
        std::cout << error.what() << "\n";
        return 1;
    }
    std::cerr << "season-check story ROOT-TEXT NAME FILE... | season-check skeletons ATLAS SKELETON...\n"
                 "season-check files\n";
    return 2;
}
