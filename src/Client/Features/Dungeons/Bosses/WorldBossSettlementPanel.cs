using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The player's rank in the fight against the world boss, and the awards for it.</summary>
public sealed class WorldBossSettlementPanel : PanelLogic
{
    [OpenWith]
    public void ShowSettlement(int rank, long damage, List<PackDataViewBaseItem> awards)
    {
        BindText(Need<Text>("MyRank"), $"{rank}", translate: false);
        BindText(Need<Text>("MyHit"), UtilTools.ConvertNumber(damage), translate: false);
        AwardCells.Show(Need("Content"), awards);
    }

    protected override void OnInit() => BindButton("BtnClose", HideSelf);

    protected override Button FindEnterButton() => Need<Button>("BtnClose");

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Content"));
}
