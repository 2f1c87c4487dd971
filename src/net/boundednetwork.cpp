#include "net/boundednetwork.h"

#include <QNetworkReply>

BoundedNetwork::BoundedNetwork(QObject* parent) : QNetworkAccessManager(parent)
{
    setTransferTimeout(30'000); // without any news
}

QNetworkReply* BoundedNetwork::createRequest(Operation operation, const QNetworkRequest& request,
                                             QIODevice* body)
{
    auto* reply = QNetworkAccessManager::createRequest(operation, request, body);
    connect(reply, &QNetworkReply::downloadProgress, reply, [reply](qint64 received) {
        if (received > mostBytes)
            reply->abort();
    });
    return reply;
}
