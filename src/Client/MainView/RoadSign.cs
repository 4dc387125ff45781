using System.Numerics;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.MainView;

/// <summary>Says at the top of the screen that the role is on its way by itself, and where to, or that it fights by itself.</summary>
public sealed class RoadSign : MainBlock
{
    private const float Swollen = 1.2f;
    private const double HalfPulse = 0.2;

    private Node[] _autoFindRoadObj = [];
    private Node[] _hangupArray = [];
    private OpacityGroup _way = null!;
    private OpacityGroup _fight = null!;

    /// <summary>The role walks by itself, or no more.</summary>
    public void FindRoadCallBack(bool walks)
    {
        // Fighting by itself says more.
        if (walks && HangUpManager.Hangup)
            return;
        Need("AutoFindPath").Active = walks;
        StopAnimation(_autoFindRoadObj);
        if (!walks)
            return;
        Need<Text>("AutoFindPath/Text").Content = DescribeWay();
        PlayAutoFindRoadAni(_autoFindRoadObj, 0);
    }

    /// <param name="result">The role fights by itself.</param>
    /// <param name="isClear">It no longer walks by itself either.</param>
    public void TopLblCallBack(bool result, bool isClear)
    {
        StopAnimation(_hangupArray);
        if (result)
        {
            StopAnimation(_autoFindRoadObj);
            Need("AutoFindPath").Active = false;
            PlayAutoFindRoadAni(_hangupArray, 0);
        }
        Need("HungUpObj").Active = Need("hangUpingBtn").Active = result;
        Need("hangUpBtn").Active = !result;
        if (!result && FindRoadTool.isAutoMoving)
            FindRoadCallBack(true);
        if (isClear && !result && UIManager.GetPanelScript<MapPanel>() is { } map)
            map.mBigmapController?.ClearRoutePoint(false);
    }

    /// <summary>Lets nodes pulse one after the other, for ever.</summary>
    public void PlayAutoFindRoadAni(Node[] nodes, int index)
    {
        if (nodes.Length == 0)
            return;
        var node = nodes[index % nodes.Length];
        new Sequence(node)
            .Then(node.TweenScale(Swollen, HalfPulse))
            .Then(node.TweenScale(1, HalfPulse)).OnEnd(() => PlayAutoFindRoadAni(nodes, index % nodes.Length + 1));
    }

    public void StopAnimation(Node[] nodes)
    {
        foreach (var node in nodes)
        {
            Tween.Stop(node);
            node.LocalScale = Vector3.One;
        }
    }

    protected internal override void OnInit()
    {
        _autoFindRoadObj = [Need("road01"), Need("road02"), Need("road03"), Need("road04"), Need("road05"), Need("road06")];
        _hangupArray = [Need("hangup01"), Need("hangup02"), Need("hangup03"), Need("hangup04"), Need("hangup05")];
        (_way, _fight) = (Need("AutoFindPath").GetOrAddComponent<OpacityGroup>(), Need("HungUpObj").GetOrAddComponent<OpacityGroup>());
    }

    protected internal override void OnReady(CRoleObject role) => FindRoadCallBack(FindRoadTool.isAutoMoving);

    /// <summary>What has opened is announced in the same place. While a battle gathers, nobody fights yet.</summary>
    protected override void OnFrame()
    {
        _way.Opacity = UIManager.GetPanelScript<FuncActivityPanel>() is { CoversWorld: true } ? 0 : 1;
        _fight.Opacity = Role?.Battle is { battleState: BattleState.BATTLE_STATE_PREPARE } ? 0 : _way.Opacity;
    }

    private static string DescribeWay()
    {
        float distance = 0;
        FindRoadTool.GetCallback(out var place, out int scene, ref distance);
        return MapConfigManager.FindPlaceName(scene, place) is { } name
            ? UtilTools.FormatWith(TextManager.GetUIString("OnTheWayTo"), name)
            : TextManager.GetUIString("OnTheWay")!;
    }
}
