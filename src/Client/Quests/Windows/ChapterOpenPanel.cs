using System.Globalization;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>The card between two chapters of the story. It goes by itself, and gives way to whatever the player opens.</summary>
public sealed class ChapterOpenPanel : PanelLogic
{
    /// <summary>So long there is something to read.</summary>
    internal const double UntilFading = 3;

    private const string Sound = "Snd_UI_27";
    private const string Pictures = ResourceDefine.UITexPath + "Chapter/";
    private const double Coming = 0.8;
    private const double Fading = 2;

    [OpenWith]
    public void Show(int chapter)
    {
        string name = "zj_" + chapter.ToString("00", CultureInfo.InvariantCulture);
        SoundControl.PlayObjectAudio(World.FindByTag("MainCamera"), Sound, bCGAudio: false);
        BindImage(Need<Image>("diyizhang"), Pictures + name);
        Need<Text>("Title").Content = TextManager.GetUIString(name) ?? "";
        Need<Text>("Desc").Content = TextManager.GetUIString(name + "_1") ?? "";

        // Whatever becomes of the picture, the card goes in time.
        var card = Need<OpacityGroup>("bg");
        Tween.Stop(card);
        card.Opacity = 0;
        new Sequence(card)
            .Then(card.TweenOpacity(1, Coming)).Wait(UntilFading - Coming)
            .Then(card.TweenOpacity(0, Fading)).Then(HideSelf).InRealTime();
    }

    protected override void OnFrame()
    {
        if (UIManager.IsPlayerFighting || UIManager.IsWorldCoveredBeside(this))
            HideSelf();
    }
}
