using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Tests.Role;
using Orrin.Client.Units;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Movement;

/// <summary>A role that fights by itself doesn't also walk somewhere by itself.</summary>
public sealed class AutoPlayTests : ServedRole
{
    [Fact]
    public void The_last_wish_of_the_player_counts()
    {
        HangUpManager.SetHangUp();
        Assert.True(HangUpManager.Hangup);
        FindRoadTool.FindPath("11", new Vector3(60, 0, 78), 2, null, null, 0, bTransfer: false);
        Assert.Equal((false, true), (HangUpManager.Hangup, IsAboutToWalk));
        HangUpManager.SetHangUp();
        Assert.Equal((true, false), (HangUpManager.Hangup, IsAboutToWalk));
        HangUpManager.CloseHangup();
    }

    [Fact]
    public void It_drinks_once_it_has_lost_much()
    {
        Role.mDynamicUnit = new DynamicUnit(1) { ins = new Node("body") };
        HangUpManager.SetHangUp();
        Wait(1.2);
        Assert.DoesNotContain(Packets, IsDraught);
        Serve(static player => player.Set(ObjPropDefine.PropHP, player.MaxHP / 3));
        Wait(1.2);
        Assert.Contains(Packets, IsDraught);
        HangUpManager.CloseHangup();

        static bool IsDraught(string line) => line.StartsWith("->", StringComparison.Ordinal) && line.Contains($"({(int)CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL})", StringComparison.Ordinal);
    }

    /// <summary>Its body is still to come.</summary>
    private static bool IsAboutToWalk => TimerManager.IsHaveTimer("FindRoadTimerKey");
}
