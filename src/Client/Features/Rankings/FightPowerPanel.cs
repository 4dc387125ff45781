using Orrin.Client.Messages;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Rankings;

/// <summary>
/// The rankings for a player who may appoint officials. They only show the other players of the same nation, each with a button for an
/// appointment.
/// </summary>
public sealed class FightPowerPanel : RankPanel
{
    private const int OfficeNumber = 0;

    protected override IEnumerable<RankRow> FilterRows(IEnumerable<RankRow> rows) =>
        ObjectManager.mRole is { } role ? rows.Where(row => row.nation == role.Nation && row.roleName != role.Name) : [];

    protected override void Fill(RankCell cell, RankRow row)
    {
        base.Fill(cell, row);
        cell.SetButton("Select", true, () =>
        {
            SystemPrompt.ShowMsgBox(
                TextManager.GetUIString("SystemPrompt_UI00031"),
                TextManager.GetString("FightPowerRankPanel_Appoint", Text.Escape(row.roleName), OfficeNumber),
                PromptType.Style.CANCEL_OK, _ => Appoint(row.roleName));
            HideSelf();
        });
    }

    private static void Appoint(string name) => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR,
        MessageDefine.C2S_Battle_Sub_Msg.MSG2_CS_GUILD_NATION_POSITION_APPOINT, OfficeNumber, WideStr.Make(name));
}
