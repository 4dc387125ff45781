using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Achievements;

/// <summary>The player's achievements and titles.</summary>
public sealed class Merits : RoleFeature
{
    public readonly AchivementRecordData achivementRecordData = new();
    public readonly AchivementTypeRecordData achivementTypeRecordData = new();
    public readonly TitleRecordData titleRecordData = new();

    /// <summary>The title that the role wears.</summary>
    public int mCurTitle => Role.IntOf(ObjPropDefine.PropCurTitle, 0);

    public override void OnEnter()
    {
        Mirror(achivementRecordData);
        Mirror(achivementTypeRecordData);
        Mirror(titleRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_TITLE, OnTitleServerMsgReceive);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ACHIEVEMENT, OnAchievementServerMsgReceive);
    }

    private void OnTitleServerMsgReceive(MessageValues read) => Unbuilt.Here();

    private void OnAchievementServerMsgReceive(MessageValues read) => Unbuilt.Here();
}
