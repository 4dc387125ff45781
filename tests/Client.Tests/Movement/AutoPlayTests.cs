using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Tests.Role;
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

    /// <summary>Its body is still to come.</summary>
    private static bool IsAboutToWalk => TimerManager.IsHaveTimer("FindRoadTimerKey");
}
