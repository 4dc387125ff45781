/*
 * Tests how the text of a pose file becomes positions per frame, with Read passing the text from
 * memory instead of a file.
 */
using Orrin.Packer;
using Orrin.Packer.Movement;

namespace Orrin.Client.Tests.Resources;

public sealed class KeyPosesTests
{
    [Fact]
    public void HalfAGaitMovesTheFeetOfBothSides()
    {
        // The right paw repeats the left one half a loop later, here 4 of 8 frames. Its frame 4 is
        // the left paw's frame 0, and its frame 2 is the left paw's frame 6.
        var walk = Read("frames 8\nloop\nhalf\npose 0\npaw.BL 0 0 20\npose 6\npaw.BL 0 9 0");
        Assert.Equal([0, 0, 20], walk.At("paw.BR", 4));
        Assert.Equal([0, 9, 0], walk.At("paw.BR", 2));
        Assert.Equal([0, 9, 0], walk.At("paw.BL", 6));
    }

    /// <summary>
    /// Frame 10 of a loop of 10 is frame 0 again, so its pose repeats the value 5.
    /// </summary>
    [Fact]
    public void ALoopMayEndWithItsFirstPose() =>
        Assert.Equal(9, Read("frames 10\nloop\npose 0\nhead 5 0 0\npose 5\nhead 9 0 0\npose 10\nhead 5 0 0").At("head", 5)[0]);

    [Fact]
    public void AFootOnTheGroundWithoutAPlaceIsAnErrorOfTheFile() =>
        Assert.Throws<PackException>(() => Read("frames 8\nloop\nground L 0 4\npose 2\nfoot.L 0 0 0"));

    private static KeyPoses Read(string text) => KeyPoses.Read("walk.pose", _ => text, (name, _) => name);
}
