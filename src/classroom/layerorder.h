#pragma once

#include <algorithm>
#include <vector>

// Which part of the classroom lies above which; the last one is on top.
class LayerOrder
{
public:
    enum Layer { Whiteboard, Video, Chat, Tools, Media, ScreenShare };

    int indexOf(Layer layer) const
    {
        return int(std::find(m_layers.begin(), m_layers.end(), layer) - m_layers.begin());
    }
    int count() const { return int(m_layers.size()); }
    void toTop(Layer layer) { moveTo(layer, count() - 1); }
    void under(Layer layer, Layer other)
    {
        std::erase(m_layers, layer);
        m_layers.insert(std::find(m_layers.begin(), m_layers.end(), other), layer);
    }
    void moveTo(Layer layer, int index)
    {
        std::erase(m_layers, layer);
        m_layers.insert(m_layers.begin() + std::clamp(index, 0, count()), layer);
    }

private:
    std::vector<Layer> m_layers{Whiteboard, Video, Chat, Tools, Media, ScreenShare};
};
