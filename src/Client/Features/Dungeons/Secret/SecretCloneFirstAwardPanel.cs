using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Dungeons;

/// <summary>What waits for whoever clears a dungeon with all stars for the first time.</summary>
public sealed class SecretCloneFirstAwardPanel : PanelLogic
{
    private const int AllStars = 3;

    [OpenWith]
    public void ShowAward(SecretItemTpl row, CloneSceneRecordItem record)
    {
        bool isEarned = record.maxScore >= AllStars;
        BindText("BtnText", TextManager.GetUIString(isEarned ? "SecretCloneFirstAwardPanel_Award" : "OfflineHangUpPanel_Comfire"));
        BindButton(Need<Button>("ConfirmBtn"), isEarned ? () => SecretScenes.OnLogicRequestSecretGetAward(row.ID) : HideSelf);
        AwardCells.Show(Need("Items"), AwardManager.ActivityToAward(row.FirstStarPass));
    }

    protected override void OnInit() => BindButton("MaskImg", HideSelf);

    protected override Button FindEscapeButton() => Need<Button>("MaskImg");

    protected override void OnClose(bool forceClose) => AwardCells.TakeBack(Need("Items"));
}
