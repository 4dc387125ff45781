/*
 * Opens the gift panel with the sample role set to level 25.
 */
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.LevelGifts;

public sealed class LevelGiftPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter().mLevel = 25;
        UIManager.CreatePanel<LevelGiftPanel>();
    }
}
