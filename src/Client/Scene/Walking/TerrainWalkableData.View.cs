/*
 * Shows the grid as coloured quads that hover over the measured surfaces. DrawGridData splits each
 * floor into square tiles and gives each a node, whose mesh comes from BuildCells. That takes
 * heights from the grid and colours from GetGridColorByPos, which sees the map editor's
 * corrections. Colours are stored in the vertices, so a later change of markers or of
 * ShowMapPathDynGrid shows only after drawing again.
 */
using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Walking;

/// <summary>Draws the cells over the ground, coloured by their markers.</summary>
public sealed partial class TerrainWalkableData
{
    private const int GroundFloor = 0;
    /// <summary>
    /// Keeps the quads off the surface itself, where both would flicker at the same depth.
    /// </summary>
    private const float HeightAboveGround = 0.2f;
    /// <summary>
    /// Leaves a gap of 0.2 between neighbouring cells, so that single cells can be told apart.
    /// </summary>
    private const float CellScale = 0.8f;

    /// <summary>
    /// The triangles in BuildCells rely on this order.
    /// </summary>
    private static readonly Vector2[] s_corners = [Vector2.Zero, Vector2.UnitX, Vector2.UnitY, Vector2.One];

    /// <summary>Also shows which cells are blocked by units, closed gates and buildings.</summary>
    public static bool ShowMapPathDynGrid { get; set; }

    /// <summary>Adds the cells of all floors to a node, in one mesh for each tile and floor.</summary>
    public void DrawGridData(TerrainConfig terrainConfig, Node parent)
    {
        var material = new Material("Vururodidi/Grid", "grid") { Color = Color.White with { A = 0.4f } };
        // Counts on across floors, so that node names differ within a call.
        int number = 0;
        for (int floor = 0; floor < Math.Min(_floorCount, MAX_FLOOR_NUM); floor++)
            for (int x = 0; x + terrainConfig.tileSize <= _width; x += terrainConfig.tileSize)
                for (int z = 0; z + terrainConfig.tileSize <= _height; z += terrainConfig.tileSize)
                {
                    // The node carries the tile's place in x and z, and the vertices are relative
                    // to it. Its y stays 0 because the vertices already contain the full height.
                    var block =
                        new Node($"GridData_{number++}_FloorKey_{floor}", parent) { Position = new(x - HalfWidth, 0, z - HalfHeight) };
                    var renderer = block.AddComponent<MeshRenderer>();
                    (renderer.Mesh, renderer.Material, renderer.CastsShadows) =
                        (BuildCells(floor, x, z, terrainConfig.tileSize), material, false);
                }
    }

    /// <summary>The colour of a floor's cell.</summary>
    public Color GetGridColorByPos(int key, int row, int col)
    {
        // The parameters come in another order here: row is the cell's x, col its z and key the
        // floor.
        int marker = GetWalkMarker(row, col, key);
        if (key != GroundFloor)
            return TerrainConfig.GetWalkMarkForR(marker) ? TerrainConfig.gridRedColor
                : TerrainConfig.GetWalkMarkForY(marker) ? TerrainConfig.gridLightBlurColor : TerrainConfig.gridBlurColor;
        // Without a path nothing counts as blocked by units or gates. Upper floors have returned
        // before this test.
        bool isBlocked = ShowMapPathDynGrid && GameScene.mapPath is { } path
            && !(path.IsValidWalkForDynamicGrid(row, col) && path.IsValidWalkForDynamicWallGrid(row, col));
        // The order decides: a blocked cell is red even if its marker is 0, and one that passes
        // both the Y and the W test is yellow.
        return marker switch
        {
            _ when isBlocked || TerrainConfig.GetWalkMarkForR(marker) => TerrainConfig.gridRedColor,
            0 => TerrainConfig.gridGreenColor,
            _ when TerrainConfig.GetWalkMarkForY(marker) => TerrainConfig.gridYellowColor,
            _ when TerrainConfig.GetWalkMarkForW(marker) => TerrainConfig.gridBlurColor,
            _ => TerrainConfig.gridPinkColor,
        };
    }

    private Mesh BuildCells(int floor, int startX, int startZ, int size)
    {
        // The triangles are a list, because cells without a floor add none.
        var (positions, uv, colors, triangles) =
            (new Vector3[size * size * 4], new Vector2[size * size * 4], new Color[size * size * 4], new List<int>(size * size * 6));
        for (int cell = 0; cell < size * size; cell++)
        {
            // Counts along z first: with a size of 32, cell 70 has x = 2 and z = 6, and its
            // vertices are 280 to 283.
            var (x, z) = (cell / size, cell % size);
            float y = GetFloorHeight(startX + x, startZ + z, floor) + HeightAboveGround;
            var color = GetGridColorByPos(floor, startX + x, startZ + z);
            for (int corner = 0; corner < s_corners.Length; corner++)
            {
                int vertex = cell * 4 + corner;
                positions[vertex] = new(x + CellScale * s_corners[corner].X, y, z + CellScale * s_corners[corner].Y);
                (uv[vertex], colors[vertex]) = (s_corners[corner], color);
            }
            int first = cell * 4;
            // A missing floor ends up at -499.8 and is skipped. Its vertices stay in the arrays
            // unused, so that the others keep their index of cell * 4.
            if (y > HEIGHT_NULL + 1)
                triangles.AddRange([first, first + 2, first + 3, first, first + 3, first + 1]);
        }
        var up = new Vector3[positions.Length];
        Array.Fill(up, Vector3.UnitY);
        return new("cells") { Positions = positions, Normals = up, Uv = uv, Colors = colors, Triangles = [.. triangles] };
    }
}
