/*
 * Requests the latest fights when the role is available and lists them once the server's answer
 * arrives. Each FightRow turns the ranks before and after a fight into one sentence.
 */
using Orrin.Client.Role;

namespace Orrin.Client.Features.Rivals;

/// <summary>The player's latest fights in the arena, including those fought while the player was offline.</summary>
public sealed class ArenaFightResultPanel : PanelLogic
{
    protected override void OnInit()
    {
        CreateRowPool<FightRow>(Need("Row"));
        BindButton("CloseBtn", HideSelf);
        BindButton("Mask", HideSelf);
    }

    protected override void OnRole(CRoleObject role)
    {
        // Subscribes before the request, so the answer can't be missed. The request also clears
        // the unseen mark, so opening this window removes the red dot.
        role.Get<Arena>().getFightResultDataCallback.Add(this, InitResultDataScroll);
        role.Get<Arena>().GetFightResultData();
    }

    private void InitResultDataScroll(List<FightResultData> fights)
    {
        Need("Empty").Active = fights.Count == 0;
        ShowRowsFromStart<FightRow>(Need<RecyclingList>("List"), fights.Count, (row, index) => row.Show(fights[index]));
    }
}

[Layout("ArenaFightResultPanel/Row")]
public sealed class FightRow : SubPanelLogic
{
    public void Show(FightResultData fight)
    {
        Open();
        // A smaller rank is better, so a negative change is a climb: from 12 to 9 gives -3, shown
        // as up by 3. An old rank of 0 means none, and counts as no change.
        int change = fight.oldRanking == 0 ? 0 : fight.newRanking - fight.oldRanking;
        // A new rank of 0 has to be tested first, or a fall from 12 to no rank would give -12 and
        // read as a climb.
        string rankKey = fight.newRanking == 0 ? "ArenaFightResultPanel_None"
            : change > 0 ? "ArenaFightResultPanel_Down" : change < 0 ? "ArenaFightResultPanel_Up" : "ArenaFightResultPanel_Hold";
        string rankText = UtilTools.FormatWith(TextManager.GetUIString(rankKey), Math.Abs(change), fight.newRanking);
        BindTextFormat(Need<Text>("Words"), "ArenaFightResultPanel_Result", UtilTools.ConvertSecsToSecend(fight.fightTime),
            TextManager.GetUIString(fight.fightValue ? "ArenaFightResultPanel_Win" : "ArenaFightResultPanel_Lose"),
            Text.Escape(fight.enemyName), rankText);
    }
}
