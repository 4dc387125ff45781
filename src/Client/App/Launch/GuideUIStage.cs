/*
 * Builds a fixed view of the launcher's screen: first cameras, then the packaged texts, because
 * the labels below are looked up in them, then a bar at 12.5 of 20 MB and a question without
 * actions.
 */
using Orrin.Engine.Assets;
using Orrin.Engine.Stages;

namespace Orrin.Client.App;

/// <summary>The launcher's screen during a download, with a question.</summary>
public sealed class GuideUIStage : Stage
{
    public override void Build()
    {
        FirstScene.CreateCameras();
        if (World.Current.Bundles.LoadBuiltIn("Local/Config/InitString") is TextAsset words)
            Config.SetWordsInfo(words.Text);
        var screen = new Node("UpdateUI").AddComponent<GuideUI>();
        screen.CreateBackPanel();
        screen.ShowDownload("Downloading", 12.5f, 20);
        screen.ShowMsgBox(2,
            Config.GetUdpateLangage("DownloadError"), Config.GetUdpateLangage("ReTryBtn"), Config.GetUdpateLangage("ExitBtn"), null, null);
    }
}
