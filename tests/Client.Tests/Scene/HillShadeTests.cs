using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Tests.Scene;

public sealed class HillShadeTests
{
    /// <summary>160 x 160 cells of ground at height 10, a wall up to height 50 in column 80, and the sun half way up in the east.</summary>
    [Theory]
    [InlineData(70, 40)]
    [InlineData(70, 45, 0.5f)]
    [InlineData(50, 20)]
    [InlineData(90, 8)] // below the ground, so that nothing on it is in the shade
    public void FallsBehindAHillAndGetsLowerWithDistance(int x, float height, float cellSize = 1)
    {
        var land = new TerrainData(160, 200, 10);
        for (int z = 0; z < 160; z++)
            land.SetHeight(z, 80, 500);
        int side = (int)(160 * cellSize);
        var config = new TerrainConfig { gridSize = cellSize, sceneWidth = side, sceneHeight = side };
        var shade = HillShade.Make(land, config, new(1, 1, 0))!.EditPixels();
        Assert.Equal(height, shade[30 * 160 + x] / 255f * Atmosphere.MaxShadeHeight, 1f);
    }
}
