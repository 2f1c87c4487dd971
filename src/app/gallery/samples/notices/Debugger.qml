import QtQuick
import Classroom.Notices
import Classroom.Samples

Item {
    CustomDebuggerView {
        tracer: SampleDebugger {
            Component.onCompleted: {
                write("Streaming server: 10.0.0.7, id 3, pool b");
                for (let i = 1; i < 30; ++i)
                    write("Upload " + (220 + i * 7) + " kbit/s, camera 320 x 240, 15 frames");
                peers("P2P Status :    P2P NetGroup CONNECTED");
            }
        }
    }
}
