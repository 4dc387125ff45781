/*
 * Checks the paths that CrossMapControl finds between scenes for a role that stands at s_start in
 * scene 11.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Tests.Tables;
using Orrin.Engine;

namespace Orrin.Client.Tests.Movement;

public sealed class CrossScenePathTests
{
    private static readonly Vector3 s_start = new(120, 22, 85);
    private static readonly Vector3 s_destination = new(0, 0, 112);

    private readonly CrossMapControl _map;

    public CrossScenePathTests()
    {
        AuthoredTables.Register();
        _ = new World();
        _map = new Node("map").AddComponent<CrossMapControl>();
        _map.SetRolePos(s_start);
        _map.OnEnterScene("11");
    }

    /// <summary>
    /// Steps are written as scene, X and Z. A path to another scene begins at the role's own
    /// position and passes a point in each scene on the way; within the same scene only the
    /// destination remains.
    /// </summary>
    [Theory]
    [InlineData("13", "11: 120 85, 11: 210 70, 12: 0 210, 13: 0 112")]
    [InlineData("11", "11: 0 112")]
    [InlineData("450", null)] // no door leads there
    public void PathsLeadThroughDoors(string scene, string? steps) =>
        Assert.Equal(steps, _map.FindCrossPath(scene, s_destination) is { } path
            ? string.Join(", ", path.Select(step => $"{step.toSceneID}: {step.toPos.X} {step.toPos.Z}"))
            : null);
}
