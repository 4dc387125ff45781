/*
 * Offers the bag stones that fit the acupoint, and asks the server to move one in or out. Chosen
 * ties the page together: a click changes _chosen, IsChosen and Paint show the stone that results,
 * and MountGem mounts it.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features;

/// <summary>Sets a stone into the acupoint, or takes it out.</summary>
[Layout("SkillPanel/Root/passive/Side/AcupointPanel/AcupointDes")]
public sealed class MountPage : StonePage
{
    /// <summary>
    /// The uniqueId of the clicked stone. Once that stone is no longer among the suitable ones, for
    /// example because it was mounted, Chosen falls back to the first in the list.
    /// </summary>
    private string _chosen = "";

    /// <summary>The best stone, until the player selects another.</summary>
    private PackDataViewBaseItem? Chosen =>
        Part.SuitableStones.FirstOrDefault(stone => stone.uniqueId == _chosen) ?? Part.SuitableStones.FirstOrDefault();

    public override bool CanOpen(bool showsReason) => true;

    public override void Begin() => _chosen = "";

    public override bool IsSuitable(PackDataViewBaseItem stone) => Meridians.Fits(stone, Acupoint);

    public override bool IsChosen(PackDataViewBaseItem stone) => stone == Chosen;

    public override int PowerOf(PackDataViewBaseItem stone) => UtilsProp.GetPackageBianStonePower(stone);

    public override void OnStoneClicked(PackDataViewBaseItem stone) => _chosen = stone.uniqueId;

    public override void Paint()
    {
        Need<Button>("removeBtn").Usable = Part.Stone is not null;
        Need<Button>("mountBtn").Usable = !Part.IsClosed;
        Need<Text>("Chosen").Content = Chosen is { itemInfo: { } info } chosen
            ? $"{UtilsProp.GetColorName(info)}\n{StoneWords.Attributes(chosen)}"
            : "";
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("mountBtn"), MountGem, coolTime: 0.5f);
        BindButton(Need<Button>("removeBtn"), () => Meridians.TakeStone(Acupoint.pos), coolTime: 0.5f);
    }

    /// <summary>
    /// Refuses, in this order, a closed acupoint, a missing stone and too low a meridian level: at
    /// level 3, a stone with iLimitLevel 5 only brings up a message. A stone with bTrade set needs
    /// a confirmation first.
    /// </summary>
    private void MountGem()
    {
        int level = ObjectManager.mRole!.Get<Meridians>().Level, pos = Acupoint.pos;
        if (Part.IsClosed)
            ShowTipText("PreSkillNotOpen");
        else if (Chosen is not { itemInfo: { } info } stone)
            ShowTipText("noGemToAmount");
        else if (level < info.iLimitLevel)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("SkillPanel_MountLevel"), info.iLimitLevel), true);
        else if (stone.bTrade)
            SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("BindBianstoneHint"), style: PromptType.Style.CANCEL_OK,
                funOk: _ => Set(stone.uniqueId, pos));
        else
            Set(stone.uniqueId, pos);
    }

    /// <summary>The bag may have been sorted while the confirmation was open.</summary>
    private static void Set(string id, int pos)
    {
        // Looked up again by id because SetStone sends the stone's current bag slot; if the stone
        // has left the bag, nothing is sent.
        if (Instance.Get<PackageDataView>()!.GetPackItemByUID(id) is { } stone)
            Meridians.SetStone(stone, pos);
    }
}
