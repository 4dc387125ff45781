/*
 * Shows the items for the first full score, with a button that requests them once the record has
 * all stars and otherwise just closes the window.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The award for clearing a dungeon with all stars for the first time.</summary>
public sealed class SecretCloneFirstAwardPanel : PanelLogic
{
    [OpenWith]
    public void ShowAward(SecretItemTpl row, CloneSceneRecordItem record)
    {
        BindText("BtnText",
            TextManager.GetUIString(record.HasAllStars ? "SecretCloneFirstAwardPanel_Award" : "OfflineHangUpPanel_Comfire"));
        // The choice is made when the window is filled; stars gained later don't change the button
        // until ShowAward runs again.
        BindButton(Need<Button>("ConfirmBtn"), record.HasAllStars ? () => SecretScenes.OnLogicRequestSecretGetAward(row.ID) : HideSelf);
        AwardCells.Show(Need("Items"), AwardManager.ActivityToAward(row.FirstStarPass));
    }

    protected override void OnInit() => BindButton("MaskImg", HideSelf);

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Items"));
}
