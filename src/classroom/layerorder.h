#pragma once

#include <algorithm>
#include <vector>

class LiteWindowBox;

// Which part of the classroom lies above which; the last one is on top.
class LayerOrder
{
public:
    using Layer = LiteWindowBox*;
    static constexpr Layer tools = nullptr; // the drawing toolbar has no frame

    explicit LayerOrder(std::vector<Layer> layers) : m_layers(std::move(layers)) {}

    const std::vector<Layer>& layers() const { return m_layers; }
    int indexOf(Layer layer) const { return int(std::ranges::find(m_layers, layer) - m_layers.begin()); }
    int count() const { return int(m_layers.size()); }
    void toTop(Layer layer) { moveTo(layer, count() - 1); }
    void under(Layer layer, Layer other)
    {
        std::erase(m_layers, layer);
        m_layers.insert(std::ranges::find(m_layers, other), layer);
    }
    void moveTo(Layer layer, int index)
    {
        std::erase(m_layers, layer);
        m_layers.insert(m_layers.begin() + std::clamp(index, 0, count()), layer);
    }

private:
    std::vector<Layer> m_layers;
};
