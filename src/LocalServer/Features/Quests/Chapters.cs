/*
 * When the client reports the end of a chapter, stores the number it sends as the player's
 * ChapterID, in place of the previous one.
 */
using Orrin.Data.Protocol;
using static Orrin.Data.Protocol.MessageDefine.TASK_CLIENT_SECOND;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>Remembers the quest that began the player's latest chapter.</summary>
internal sealed class Chapters : IFeature
{
    public void Register(FeatureTable features) => features.On(
        CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, CLIENT_QUEST_SUB_CHAPTER_END,
        static (player, request) => player.Set(ObjPropDefine.ChapterID, request.Int()));
}
