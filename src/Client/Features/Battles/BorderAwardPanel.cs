/*
 * Shows the awards of one band of ranks at a time and lets the player turn to the neighbouring
 * bands. ShowRank picks the band around the player's rank; Show then draws it and calls Turn for
 * both arrows. The current band isn't kept in a field: each arrow's handler holds its neighbour
 * and passes it to Show, which binds both arrows anew.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Battles;

/// <summary>The awards for the ranks in the border's honour list, starting with the player's own.</summary>
public sealed class BorderAwardPanel : PanelLogic
{
    private static BorderRankRewardsData? Bands => TemplateManager.GetTemplateData<BorderRankRewardsData>();

    [OpenWith]
    public void ShowRank(int rank)
    {
        BindTextFormat(Need<Text>("MyRank"), "MyRank", rank);
        // Blanks the title, awards and arrows first, so that a rank without a band leaves an empty
        // window.
        Show(null);
        if (Bands?.GetAll().FirstOrDefault(band => band.MinRank <= rank && rank <= band.MaxRank) is { } own)
            Show(own);
        else
            LogSystem.LogError("borderRankRewards has no data with rank:", rank);
    }

    protected override void OnInit()
    {
        BindButton("ConfirmBtn", HideSelf);
        BindButton("CloseBtn", HideSelf);
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Awards"));

    private void Show(BorderRankRewards? band)
    {
        Need<Text>("Title").Content = band == null ? "" : UtilTools.FormatWith(
            TextManager.GetUIString("AwardPanel_borderShow"),
            band.MinRank == band.MaxRank ? $"{band.MinRank}" : $"{band.MinRank}-{band.MaxRank}");
        AwardCells.Show(Need("Awards"), band == null ? [] : AwardManager.ConvertToList(band.GlobalRankRewards));
        Turn("Left", band, -1);
        Turn("Right", band, 1);
    }

    private void Turn([NodeName(typeof(Button))] string button, BorderRankRewards? from, int step)
    {
        // Bands are neighbours by ID: from ID 4, Left looks for 3 and Right for 5. An ID that
        // isn't in the table hides the arrow.
        var next = from == null ? null : Bands?.Find(from.ID + step);
        Need(button).Active = next != null;
        BindButton(Need<Button>(button), () => Show(next));
    }
}

public sealed class BorderAwardPanelStage : PanelStage
{
    protected override void Open()
    {
        Role.Stages.SampleRole.Enter();
        UIManager.CreatePanel<BorderAwardPanel>(static window => window.ShowRank(7));
    }
}
