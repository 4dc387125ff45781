/*
 * Lets the player pick a time from a list that unfolds, or none, and hands the choice to the
 * caller's callback. Ask fills the list and sets the first choice; a click on an entry only stores
 * it in _curSelectTime and folds the list. The callback runs on BtnComfirm alone, while the other
 * buttons that hide the panel drop the choice.
 */
using System.Numerics;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Activities;

/// <summary>Asks the player to choose a time, or none.</summary>
public sealed class ActivityDestinePanel : PanelLogic
{
    private const int NoTime = -1;
    private const double ExpandSeconds = 0.2;

    private NodeCopies _times = null!;
    private Vector2 _orgSize;
    private OpenParams _params = new();
    private int _curSelectTime;

    /// <summary>All times are in seconds after midnight.</summary>
    public sealed class OpenParams
    {
        /// <summary>The current choice; below 1 for none.</summary>
        public int orgTime { get; init; }
        public int startTime { get; init; }

        /// <summary>Exclusive.</summary>
        public int endTime { get; init; }

        /// <summary>The step between two times. 0 offers no times, and a negative step counts down.</summary>
        public int Step { get; init; }
        public string tipContent { get; init; } = "";

        /// <summary>Receives the chosen time, or -1 for none.</summary>
        public Action<int>? actionSure { get; init; }

        /// <summary>
        /// From 36000 to 39600 with a step of 1200 there are 3 times: 36000, 37200 and 38400. A
        /// step that leads away from the end gives a negative count, which Max turns into an empty
        /// list.
        /// </summary>
        public int[] Times =>
            [.. Enumerable.Range(0, Math.Max(0, Step == 0 ? 0 : (endTime - startTime) / Step))
                .Select(time => startTime + (time * Step))];
    }

    [OpenWith]
    public void Ask(OpenParams about)
    {
        _params = about;
        // 0 and negative values all become -1, so that the callback gets one mark for an absent
        // choice.
        _curSelectTime = about.orgTime < 1 ? NoTime : about.orgTime;
        Need<Text>("TextTip").Content = about.tipContent;
        BindText("Time/Text", LabelOf(_curSelectTime));
        // The entry for none leads the list, so it can be chosen even when there are no times.
        _times.Show([NoTime, .. about.Times], (node, time) =>
        {
            BindText(node.Find("Text")!.GetComponent<Text>(), LabelOf(time));
            BindButton(node.GetComponent<Button>(), () =>
            {
                _curSelectTime = time;
                BindText("Time/Text", LabelOf(time));
                CollapseTimes();
            }, ButtonAniType.none);
        });
        CollapseTimes();
    }

    protected override void OnInit()
    {
        _times = new(Need("TimeItem"));
        // The full size must be taken before the list first unfolds, because ExpandTimes sets its
        // height to 0 and needs this size as the goal.
        _orgSize = Need("Times").Area!.Size;
        BindButton(Need<Button>("Time"), () =>
        {
            if (Need("Times").Active)
                CollapseTimes();
            else
                ExpandTimes();
        }, ButtonAniType.none);
        BindButton(Need<Button>("BtnComfirm"), () =>
        {
            _params.actionSure?.Invoke(_curSelectTime);
            HideSelf();
        });
        BindButton(Need<Button>("BtnCancel"), HideSelf);
        BindButton(Need<Button>("btnClose"), HideSelf);
        BindButton(Need<Button>("Shade"), HideSelf, ButtonAniType.none);
    }

    private static string LabelOf(int time) => time < 1 ? "ActivityDestineCancel" : UtilTools.ConvertSecsToMinute((long)time);

    private void CollapseTimes() => Need("Times").Active = false;

    private void ExpandTimes()
    {
        var list = Need("Times");
        list.Active = true;
        // The width stays and only the height grows from 0. The list is made active first, so the
        // growth can be seen.
        list.Area!.Size = _orgSize with { Y = 0 };
        list.Area.TweenSize(_orgSize, ExpandSeconds);
    }
}
