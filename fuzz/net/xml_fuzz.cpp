#include "net/xml.h"

#include <cstdint>

// Reads a web service's answer and asks about all that can be reached.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const auto root = XmlNode::read({reinterpret_cast<const char*>(data), qsizetype(size)});
    if (!root)
        return 0;
    root->attribute("st");
    root->descendant("rc").text();
    std::vector<XmlNode> open{*root};
    for (int steps = 0; !open.empty() && steps < 1000; ++steps) {
        const XmlNode node = open.back();
        open.pop_back();
        node.name();
        if (steps < 10)
            node.text();
        for (const auto& child : node.children())
            open.push_back(child);
    }
    return 0;
}
