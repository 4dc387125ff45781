/*
 * Keeps the player's achievement and title records and reacts to the server's achievement
 * messages. OnEnter registers the three mirrored records and the handlers; pages and dots then
 * read the records through role.Get. A message is read value by value, so the order of the reads
 * in the handler is part of the protocol.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine.S2C_Achivement_Sub_Msg;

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
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ACHIEVEMENT, OnAchievementServerMsgReceive);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_TITLE, static _ => { }); // titles are updated through records and properties
    }

    private static void OnAchievementServerMsgReceive(MessageValues message)
    {
        // The first number is the kind of message. The second is read only for the three handled
        // kinds, and anything but 1 there ends the handling.
        var subMessage = (MessageDefine.S2C_Achivement_Sub_Msg)message.Int();
        if (subMessage is not (MSG2_SC_ACHIEVEMENT_DST_REQ_AWARD or MSG2_SC_ACHIEVEMENT_DST_REQ_AWARD_ALL
                or MSG2_SC_ACHIEVEMENT_DST_NEW_FINSH)
            || message.Int() != 1)
            return;
        if (subMessage == MSG2_SC_ACHIEVEMENT_DST_NEW_FINSH)
        {
            int achievementId = message.Int();
            UIManager.CreatePanel<SystemText>(window => window.OpenAchievementTip(achievementId));
            return;
        }

        // The remaining numbers are achievement IDs, as many as the message has. IDs without a
        // template are skipped.
        var rewards = new List<string>();
        while (message.HasMore)
            if (TemplateManager.GetTemplateData<AchieveListData>()?.Find(message.Int()) is { } achievement)
                rewards.Add(achievement.reward);
        // The reward texts are joined, split into pairs at ',' and ':', and written back as
        // key:value entries for ConvertToList.
        var sums = TemplateUtilTools.FormatKeyNumber(string.Join(',', rewards), [','], [':']);
        TaskAwardPanel.Show(AwardManager.ConvertToList(string.Join(',', sums.Select(static sum => $"{sum.Key}:{sum.Value}"))),
            TaskAwardPanel.AwardType.getAward);
    }
}
