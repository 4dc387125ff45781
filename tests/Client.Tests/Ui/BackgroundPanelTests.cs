/*
 * Opens the background panel, switches to the high resolution and checks that its picture still
 * has a texture.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Ui;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Ui;

public sealed class BackgroundPanelTests : PanelFixture
{
    [Fact]
    public void KeepsItsPictureWhenTheResolutionChanges()
    {
        MainCamera.Node.AddComponent<ScreenCapturer>();
        UIManager.InitBackgroundPanel();
        // Loading has to be finished before the panel's script is fetched and opened.
        FinishLoading();
        UIManager.GetPanelScript<BackgroundPanel>()!.Open();
        ResolutionConstrain.Instance.UpdateResolution(ResolutionConstrain.ResolutionType.High);
        Assert.True(NodeOf(nameof(BackgroundPanel))!.Find("RawImage")!.GetComponent<RawImage>()!.Texture != null);
    }
}
