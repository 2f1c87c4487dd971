/*
 * Holds the media state of a class as plain values: devices, encoder settings, refusals and the
 * video window. The setters store what they get, without a check and without a signal, so a reader
 * has to ask again to learn of a change. The one value that is altered on its way in is the number
 * of videos. The constants stand apart from the fields: nothing here copies them over, and a
 * numeric setting reads -1 until somebody sets it.
 */
#pragma once

#include "base/value.h"

// Devices, quality and layout of cameras and voices. Written by `live`.
class MediaFields
{
public:
    // Defaults of the publisher; the same for every class.
    static constexpr int camQuality = 80;
    // Constants describe what to publish with; the fields of similar names further down start at
    // -1 and don't fall back to these.
    static constexpr int camBandwidth = 0;
    static constexpr int micEncodeQual = 10;
    static constexpr int micGain = 50;
    static constexpr auto micCodec = "Speex";
    static constexpr int micRate = 16; // kHz
    // Both ends have the same shape, 4:3: 192 / 144 and 640 / 480 give the same ratio. Keep it
    // when changing one side, or the picture changes its proportions between the smallest and the
    // largest size.
    static constexpr int minCamWidth = 192, minCamHeight = 144, minCamFrameRate = 8;
    static constexpr int maxCamWidth = 640, maxCamHeight = 480, maxCamFrameRate = 15;
    static constexpr int lowestBwFrVideo = 106; // kbit/s

    // The chosen devices; -1 and empty texts stand for none.
    bool HasVideoDevice = false;
    // The flags, the indexes and the names are independent: setVideoIndex(0) leaves HasVideoDevice
    // false. Whoever chooses or loses a device has to write them together.
    bool HasAudioDevice = false;
    void setVideoIndex(int index) { m_videoIndex = index; }
    int VideoIndex() const { return m_videoIndex; }
    void setAudioIndex(int index) { m_audioIndex = index; }
    int AudioIndex() const { return m_audioIndex; }
    void setVideoDeviceName(const QString& name) { m_videoDevice = name; }
    const QString& getVideoDeviceName() const { return m_videoDevice; }
    void setAudioDeviceName(const QString& name) { m_audioDevice = name; }
    const QString& getAudioDeviceName() const { return m_audioDevice; }

    // Nobody asks for these yet.
    void setVideoDevNum(int count) { m_cameras = count; }
    int getVideoDevNum() const { return m_cameras; }
    void setAudioDevNum(int count) { m_microphones = count; }
    int getAudioDevNum() const { return m_microphones; }
    void setCamQualityIndex(int quality) { m_camQuality = quality; }
    int getCamQualityIndex() const { return m_camQuality; }
    void setCamBw(int kbps) { m_camBandwidth = kbps; }
    int getCamBw() const { return m_camBandwidth; }

    // Before the first call the getter gives -1, not the constant: getMicGain() is -1, not 50,
    // until setMicGain(micGain).
    void setMicEncodeQuality(int quality) { m_micQuality = quality; }
    int getMicEncodeQuality() const { return m_micQuality; }
    void setMicGain(int gain) { m_micGain = gain; }
    int getMicGain() const { return m_micGain; }
    void setMicCodec(const QString& codec) { m_micCodec = codec; }
    const QString& getMicCodec() const { return m_micCodec; }
    void setMicRate(int kHz) { m_micRate = kHz; }
    int getMicRate() const { return m_micRate; }
    void setIsDenied(bool denied) { m_cameraDenied = denied; }
    bool getIsDenied() const { return m_cameraDenied; }
    void setIsMicDenied(bool denied) { m_micDenied = denied; }
    bool getIsMicDenied() const { return m_micDenied; }

    // The video window.
    bool isStrmRepublished = false; // after a transfer of control
    void setIsVideoCntrMaximized(bool maximized) { m_maximized = maximized; }
    bool getIsVideoCntrMaximized() const { return m_maximized; }
    // Apart from the maximized flag: the view can have been built while the window is small again,
    // so neither flag may be derived from the other.
    void setMaxViewValue(bool built) { m_maximizedViewBuilt = built; }
    bool getMaxViewValue() const { return m_maximizedViewBuilt; }
    void setVideoSizeResult(const Record& sizes) { m_videoSizes = sizes; }
    const Record& getVideoSizeResult() const { return m_videoSizes; }
    void setVideoSizeChangeList(const ValueList& changes) { m_videoSizeChanges = changes; }
    const ValueList& getVideoSizeChangeList() const { return m_videoSizeChanges; }
    // -1 means that the number is unknown and is stored as 0, so that it can't spoil a count; 3
    // stays 3.
    void setNumAllVideos(int count) { m_videos = count == -1 ? 0 : count; }
    int getNumAllVideos() const { return m_videos; }
    void setIsUsrInfoAlrtShown(bool shown) { m_pausedVideoTold = shown; }
    bool getIsUsrInfoAlrtShown() const { return m_pausedVideoTold; }

protected:
    // Protected, so the reset belongs to the class that derives from this one and not to those who
    // merely read the fields.
    void forgetVideo();

private:
    // -1 is the mark for "not set" because 0 is a valid index, that of the first device.
    int m_videoIndex = -1, m_audioIndex = -1;
    QString m_videoDevice, m_audioDevice;
    int m_cameras = -1, m_microphones = -1;
    int m_camQuality = -1, m_camBandwidth = -1;
    int m_micQuality = -1, m_micGain = -1, m_micRate = -1;
    QString m_micCodec;
    bool m_cameraDenied = false, m_micDenied = false;
    bool m_maximized = false, m_maximizedViewBuilt = false;
    Record m_videoSizes;
    ValueList m_videoSizeChanges;
    int m_videos = 0;
    bool m_pausedVideoTold = false;
};
