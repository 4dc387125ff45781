using System.Numerics;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Activities;

/// <summary>Lets the player choose an hour for something, or none.</summary>
public sealed class ActivityDestinePanel : PanelLogic
{
    private const int None = -1;
    private const double Unfolds = 0.2;

    private NodeCopies _times = null!;
    private Vector2 _orgSize;
    private OpenParams _params = new();
    private int _curSelectTime;

    /// <summary>All times are seconds after midnight.</summary>
    public sealed class OpenParams
    {
        /// <summary>What was chosen before; below 1 for nothing.</summary>
        public int orgTime { get; init; }
        public int startTime { get; init; }

        /// <summary>Isn't offered itself.</summary>
        public int endTime { get; init; }

        /// <summary>From one time to the next. 0 offers none, and −1 goes down second by second.</summary>
        public int Step { get; init; }
        public string tipContent { get; init; } = "";

        /// <summary>Hears what was chosen: −1 for none.</summary>
        public Action<int>? actionSure { get; init; }

        public int[] Times =>
            [.. Enumerable.Range(0, Math.Max(0, Step switch { 0 => 0, None => startTime - endTime, _ => (endTime - startTime) / Step }))
                .Select(time => startTime + (time * Step))];
    }

    [OpenWith]
    public void Ask(OpenParams about)
    {
        _params = about;
        _curSelectTime = about.orgTime < 1 ? None : about.orgTime;
        Need<Text>("TextTip").Content = about.tipContent;
        BindText("Time/Text", NameOf(_curSelectTime));
        _times.Show([None, .. about.Times], (node, time) =>
        {
            BindText(node.Find("Text")!.GetComponent<Text>(), NameOf(time));
            BindButton(node.GetComponent<Button>(), () =>
            {
                _curSelectTime = time;
                BindText("Time/Text", NameOf(time));
                Fold();
            }, ButtonAniType.none);
        });
        Fold();
    }

    protected override void OnInit()
    {
        _times = new(Need("TimeItem"));
        _orgSize = Need("Times").Area!.Size;
        BindButton(Need<Button>("Time"), () =>
        {
            if (Need("Times").Active)
                Fold();
            else
                Unfold();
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

    private static string NameOf(int time) => time < 1 ? "ActivityDestineCancel" : UtilTools.ConvertSecsToMinute((long)time);

    private void Fold() => Need("Times").Active = false;

    private void Unfold()
    {
        var list = Need("Times");
        list.Active = true;
        list.Area!.Size = _orgSize with { Y = 0 };
        list.Area.TweenSize(_orgSize, Unfolds);
    }
}
