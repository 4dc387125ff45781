using System.Numerics;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.MainView;

/// <summary>Shows at the top of the screen that the role is walking automatically, or that auto combat is on.</summary>
public sealed class RoadSign : MainBlock
{
    private const float PulseScale = 1.2f;
    private const double HalfPulseSeconds = 0.2;

    private Node[] _walkNodes = [];
    private Node[] _combatNodes = [];
    private OpacityGroup _walkOpacity = null!;
    private OpacityGroup _combatOpacity = null!;

    /// <summary>Shows or hides the sign of an automatic walk.</summary>
    public void FindRoadCallBack(bool isWalking)
    {
        // Auto combat is shown instead.
        if (isWalking && HangUpManager.Hangup)
            return;
        Need("AutoFindPath").Active = isWalking;
        StopAnimation(_walkNodes);
        if (!isWalking)
            return;
        Need<Text>("AutoFindPath/Text").Content = DescribeDestination();
        PlayAutoFindRoadAni(_walkNodes, 0);
    }

    /// <param name="result">Whether auto combat is on.</param>
    /// <param name="isClear">Whether to remove the path from the map if auto combat is off.</param>
    public void TopLblCallBack(bool result, bool isClear)
    {
        StopAnimation(_combatNodes);
        if (result)
        {
            StopAnimation(_walkNodes);
            Need("AutoFindPath").Active = false;
            PlayAutoFindRoadAni(_combatNodes, 0);
        }
        Need("HungUpObj").Active = Need("hangUpingBtn").Active = result;
        Need("hangUpBtn").Active = !result;
        if (!result && FindRoadTool.isAutoMoving)
            FindRoadCallBack(true);
        if (isClear && !result && UIManager.GetPanelScript<MapPanel>() is { } map)
            map.mBigmapController?.ClearRoutePoint(false);
    }

    /// <summary>Lets the nodes pulse one after the other, until <see cref="StopAnimation"/>.</summary>
    public void PlayAutoFindRoadAni(Node[] nodes, int index)
    {
        if (nodes.Length == 0)
            return;
        var node = nodes[index % nodes.Length];
        new Sequence(node)
            .Then(node.TweenScale(PulseScale, HalfPulseSeconds))
            .Then(node.TweenScale(1, HalfPulseSeconds)).OnEnd(() => PlayAutoFindRoadAni(nodes, index % nodes.Length + 1));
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
        _walkNodes = [Need("road01"), Need("road02"), Need("road03"), Need("road04"), Need("road05"), Need("road06")];
        _combatNodes = [Need("hangup01"), Need("hangup02"), Need("hangup03"), Need("hangup04"), Need("hangup05")];
        (_walkOpacity, _combatOpacity) = (Need("AutoFindPath").GetOrAddComponent<OpacityGroup>(),
            Need("HungUpObj").GetOrAddComponent<OpacityGroup>());
    }

    protected internal override void OnReady(CRoleObject role) => FindRoadCallBack(FindRoadTool.isAutoMoving);

    /// <summary>
    /// Hides both signs while a new function is announced in the same place. The sign of auto combat is also hidden before a battle begins.
    /// </summary>
    protected override void OnFrame()
    {
        _walkOpacity.Opacity = UIManager.GetPanelScript<FuncActivityPanel>() is { CoversWorld: true } ? 0 : 1;
        _combatOpacity.Opacity = Role?.Battle is { battleState: BattleState.BATTLE_STATE_PREPARE } ? 0 : _walkOpacity.Opacity;
    }

    private static string DescribeDestination()
    {
        float distance = 0;
        FindRoadTool.GetCallback(out var position, out int scene, ref distance);
        return MapConfigManager.FindPlaceName(scene, position) is { } name
            ? UtilTools.FormatWith(TextManager.GetUIString("OnTheWayTo"), name)
            : TextManager.GetUIString("OnTheWay")!;
    }
}
