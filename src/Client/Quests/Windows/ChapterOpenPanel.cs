using System.Globalization;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>The card at the start of a chapter. It closes by itself, or when a fight begins or something else covers the world.</summary>
public sealed class ChapterOpenPanel : PanelLogic
{
    /// <summary>From the opening of the card until it begins to fade out.</summary>
    internal const double ReadSeconds = 3;

    private const string Sound = "Snd_UI_27";
    private const string Pictures = ResourceDefine.UITexPath + "Chapter/";
    private const double FadeInSeconds = 0.8;
    private const double FadeOutSeconds = 2;

    [OpenWith]
    public void Show(int chapter)
    {
        string name = "zj_" + chapter.ToString("00", CultureInfo.InvariantCulture);
        SoundControl.PlayObjectAudio(World.FindByTag("MainCamera"), Sound, bCGAudio: false);
        BindImage(Need<Image>("diyizhang"), Pictures + name);
        Need<Text>("Title").Content = TextManager.GetUIString(name) ?? "";
        Need<Text>("Desc").Content = TextManager.GetUIString(name + "_1") ?? "";

        // The card closes in time even if its picture can't be loaded.
        var card = Need<OpacityGroup>("bg");
        Tween.Stop(card);
        card.Opacity = 0;
        new Sequence(card)
            .Then(card.TweenOpacity(1, FadeInSeconds)).Wait(ReadSeconds - FadeInSeconds)
            .Then(card.TweenOpacity(0, FadeOutSeconds)).Then(HideSelf).InRealTime();
    }

    protected override void OnFrame()
    {
        if (UIManager.IsPlayerFighting || UIManager.IsWorldCoveredExceptBy(this))
            HideSelf();
    }
}
