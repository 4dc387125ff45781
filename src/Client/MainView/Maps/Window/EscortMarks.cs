/*
 * Draws escorts on the map window and handles the button that searches for them. OnOpen listens to
 * the role's Escorts, whose search results and cooldown values arrive later and lead to
 * ShowEscortPoss and SetEscortScanCDBtnCD. Search results are copies of a template node that this
 * part owns and destroys, while a single reported escort uses one fixed node. Each of the two has
 * its own named timer that ends its display, and OnClose stops both.
 */
using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Messages;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView.Maps;

public sealed record EscortScanInfo(int nation, float x, float z);

/// <summary>Shows escorts for some seconds: all that a search has found, or one that the server reports.</summary>
public sealed class EscortMarks : MapPart
{
    private const float VisibleSeconds = 5;
    private const string ListTimer = "EscortTimeKey";
    private const string SingleTimer = "singleEscortIcon";

    /// <summary>
    /// Holds only the copies made for a search; ClearList destroys them.
    /// </summary>
    private readonly List<Node> _marks = [];

    /// <summary>Shows the seconds until the player can search again.</summary>
    public void SetEscortScanCDBtnCD(int remaining)
    {
        // At 0 the button is usable and the number hidden; from 1 on it is the other way round.
        Need<Button>("EscortScanBtn").Usable = remaining < 1;
        Need("EscortScanCD").Active = remaining >= 1;
        BindText(Need<Text>("EscortScanCD"), $"{remaining}", translate: false);
    }

    /// <summary>Shows the escorts that a search has found, instead of earlier ones.</summary>
    public void ShowEscortPoss(IEnumerable<EscortScanInfo> escorts)
    {
        // Also done when the new search has found nothing, so old results never stay beside the
        // tip.
        ClearList();
        foreach (var escort in escorts)
        {
            var mark = Need("escortUI").Copy(Need("markContainer"));
            mark.GetComponent<UISprite>()!.spriteName = SpriteOf(escort.nation);
            PutOnMap(mark, escort.x, escort.z);
            _marks.Add(mark);
        }
        if (_marks.Count == 0)
            ShowTipText("EscortScan_None");
        // The timer of an earlier search would remove the new marks too soon. With searches at 0
        // and 3 seconds, the marks stay until 8, not 5.
        TimerManager.Destroy(ListTimer);
        TimerManager.AddDelayTimer(ListTimer, VisibleSeconds, _ => ClearList());
    }

    public void ShowSingleEscortPos(int nation, float x, float z)
    {
        // There is one node for this, so a second report moves the mark instead of adding another.
        var mark = Need<UISprite>("singleEscortIcon");
        mark.spriteName = SpriteOf(nation);
        PutOnMap(mark.Node, x, z);
        var frame = Need("singleEscortIcon/Icon");
        // A report can come while the frame still pulses from the last one. Stopping that tween
        // and resetting the scale makes the new one start from 1.
        Tween.Stop(frame);
        frame.LocalScale = Vector3.One;
        frame.TweenScale(1.2f, 1).Loop(backAndForth: true);
        TimerManager.Destroy(SingleTimer);
        TimerManager.AddDelayTimer(SingleTimer, VisibleSeconds, _ => mark.Node.Active = false);
    }

    protected internal override void OnInit() =>
        BindButton(Need<Button>("EscortScanBtn"), () => SendRequest(MessageDefine.C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_SCAN));

    protected internal override void OnOpen()
    {
        bool isBorder = GameSceneManager.GetSceneMode() == SceneMode.Border;
        Need("EscortPath").Active = Need("Escorts").Active = isBorder;
        if (Role?.Get<Escorts>() is not { } escorts)
            return;
        // The listeners come before the cooldown request, so that its answer finds them. Until
        // then the button counts as ready.
        escorts.Found.Add(this, ShowEscortPoss);
        escorts.ScanCooldown.Add(this, SetEscortScanCDBtnCD);
        SetEscortScanCDBtnCD(0);
        if (isBorder)
            SendRequest(MessageDefine.C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_SCAN_CD);
    }

    protected internal override void OnClose()
    {
        ClearList();
        // The callbacks use this window's nodes, so they must not run after it has closed.
        TimerManager.Destroy(ListTimer);
        TimerManager.Destroy(SingleTimer);
    }

    private static void SendRequest(MessageDefine.C2S_Escort_Sub_Msg request) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, request);

    /// <summary>
    /// Without a role the comparison is with null and fails, which gives the sprite for other
    /// nations.
    /// </summary>
    private static string SpriteOf(int nation) => nation == Role?.IntOf(ObjPropDefine.PropNation, 0) ? "qiuche_02" : "qiuche_01";

    private void ClearList()
    {
        foreach (var mark in _marks)
            mark.Destroy();
        _marks.Clear();
    }
}
