/*
 * Shows a short animation over the screen and then hides itself. Show picks the picture pieces,
 * starts the slides of both bands and sets a timer that ends the panel, since the slides
 * themselves don't hide it. A change of scene hides it early. The timer is found by the class's
 * name, so showing again, hiding and destroying can each remove it.
 */
using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Combat;

/// <summary>Two bands with the picture of the role's career, which close over the screen for a strong skill and open again.</summary>
public sealed class SkillBlackEffect : PanelLogic
{
    private const int Careers = 3;
    private const int PicturePieces = 4;
    private const int StrongestSkill = 1;
    private const float OpenOffset = 367;
    private const float ClosedOffset = 282;
    private const double CloseSeconds = 0.16;
    private const double OpenSeconds = 0.3;
    private const double StaySeconds = 0.75;

    /// <param name="flag">1 for the picture of the strongest skills.</param>
    [OpenWith]
    public void Show(int flag)
    {
        // Sets all pieces, so that none stay visible from an earlier show. For career 2 and flag
        // 1, only 2_1_1 to 2_4_1 are active; without a role, none are.
        for (int career = 1; career <= Careers; career++)
            for (int piece = 1; piece <= PicturePieces; piece++)
            {
                Need($"{career}_{piece}").Active = career == ObjectManager.mRole?.job && flag != StrongestSkill;
                Need($"{career}_{piece}_1").Active = career == ObjectManager.mRole?.job && flag == StrongestSkill;
            }

        Slide("Image", 1);
        Slide("Image2", -1);
        TimerManager.Destroy(nameof(SkillBlackEffect));
        // Waits 0.16 + 0.75 + 0.3 = 1.21 seconds, as long as the tweens in Slide take together. If
        // their timing changes, this sum must too.
        TimerManager.AddDelayTimer(nameof(SkillBlackEffect), CloseSeconds + StaySeconds + OpenSeconds, _ => OnEndAniOver());
    }

    public void OnEndAniOver() => HideSelf();

    protected override void OnInit() => GameSceneManager.mSceneChanged.Add(this, OnSceneChanged);

    protected override void OnHide() => TimerManager.Destroy(nameof(SkillBlackEffect));

    protected override void OnDestroyed()
    {
        TimerManager.Destroy(nameof(SkillBlackEffect));
        base.OnDestroyed();
    }

    private void OnSceneChanged(bool isNew) => HideSelf();

    private void Slide(string name, int side)
    {
        if (Need(name).Area is not { } band)
            return;
        // Side 1 moves from 367 to 282 and back, side -1 from -367 to -282, so the bands mirror
        // each other.
        band.AnchoredPosition = new Vector2(0, side * OpenOffset);
        band.TweenAnchoredY(side * ClosedOffset, CloseSeconds).WithEase(Ease.CubicOut)
            .OnEnd(() => band.TweenAnchoredY(side * OpenOffset, OpenSeconds).WithDelay(StaySeconds).WithEase(Ease.CubicIn));
    }
}
