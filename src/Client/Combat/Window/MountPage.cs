/*
 * Lets the player choose a stone for the current acupoint and set it in, or take out the one
 * there. Press stores only the stone's unique id; Redraw, MountGem and Set each look it up in the
 * bag again, so a stone that has left the bag counts as not chosen. MountGem makes the checks and
 * Set does the mounting.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Growth;

namespace Orrin.Client.Combat;

/// <summary>Sets a stone into the acupoint, or takes the one there out.</summary>
[Layout("SkillPanel/Root/passive/Side/AcupointPanel/AcupointDes")]
public sealed class MountPage : StonePage
{
    private string _chosen = "";

    public override bool CanOpen(bool tells) => true;

    public override void Begin() => _chosen = "";

    public override bool Offers(PackDataViewBaseItem stone) => Meridians.Fits(stone, Acupoint);

    public override bool IsChosen(PackDataViewBaseItem stone) => stone.uniqueId == _chosen;

    public override void Press(PackDataViewBaseItem stone) => _chosen = stone.uniqueId;

    public override void Redraw()
    {
        // The mount button stays usable with no stone chosen, and MountGem then tells the player
        // what is missing.
        Need<Button>("removeBtn").Usable = Part.Stone is not null;
        Need<Button>("mountBtn").Usable = !Part.IsClosed;
        PackDataViewBaseItem? chosen = Instance.Get<PackageDataView>()!.GetPackItemByUID(_chosen);
        Need<Text>("Chosen").Content = chosen?.itemInfo is { } info ? $"{UtilsProp.GetColorName(info)}\n{StoneWords.Attributes(chosen)}" : "";
    }

    protected override void OnInit()
    {
        BindButton(Need<Button>("mountBtn"), MountGem, coolTime: 0.5f);
        BindButton(Need<Button>("removeBtn"), () => Meridians.TakeStone(Acupoint.pos), coolTime: 0.5f);
    }

    /// <summary>
    /// The first check that fails gives the only message. With a limit of 30, level 29 is refused
    /// and level 30 passes. A stone with bTrade set is mounted only after the player confirms the
    /// prompt.
    /// </summary>
    private void MountGem()
    {
        int level = ObjectManager.mRole!.Get<Meridians>().Level;
        if (Part.IsClosed)
            Tell("PreSkillNotOpen");
        else if (Instance.Get<PackageDataView>()!.GetPackItemByUID(_chosen) is not { itemInfo: { } info } stone)
            Tell("SkillPanel_MountNoGem");
        else if (level < info.iLimitLevel)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("SkillPanel_MountLevel"), info.iLimitLevel), true);
        else if (stone.bTrade)
            SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("BindBianstoneHint"), style: PromptType.Style.CANCEL_OK, funOk: _ => Set());
        else
            Set();
    }

    /// <summary>The bag may have been arranged while the player was asked.</summary>
    private void Set()
    {
        // The part may have been closed in the meantime as well, and then nothing is set.
        if (Part.IsOpened && Instance.Get<PackageDataView>()!.GetPackItemByUID(_chosen) is { } stone)
            Meridians.SetStone(stone, Acupoint.pos);
    }
}
