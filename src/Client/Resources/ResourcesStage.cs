/*
 * Builds a screen for watching the resource system at work. The stage sets the configuration,
 * starts the loader, the pool and the tables, and then creates one text column for each width that
 * the view declares. The view sits on the same window node, handles the keys and rewrites the
 * columns in each frame, so it shows loads as they finish without being told.
 */
using System.Text;
using Orrin.Client.App;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;

namespace Orrin.Client.Resources;

/// <summary>
/// Loads the tables, then shows them with the rows of the top one, the loaded assets with their uses, the open bundles, and the number
/// of copies in a pool. Down and Up scroll through the tables, L and U load an asset and end its use, S and D take a copy from the pool
/// and return it.
/// </summary>
public sealed class ResourcesStage : Stage
{
    public override void Build()
    {
        var camera = new Node("UICamera") { Tag = "UICamera" }.AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.Clear = CameraClear.Color;
        camera.Background = new Color(0.08f, 0.13f, 0.13f);

        // Both settings come before the start of the loader, since ResourceManagerEx.Init
        // registers its load function with GameObjectUnit only if mbDynamicRes is already true.
        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        GameLoader.Create();
        PoolManagerUtils.Init();
        TemplateManager.Init(null);

        var window = new Node("window");
        window.AddComponent<Canvas>();
        // The widths add up to 1100, so starting at -550 centres the columns. The first one's
        // middle is at -550 + 125 = -425. Show finds a column by its child index, so they must be
        // created in this order.
        float columnStart = -550;
        foreach (float width in ResourcesView.ColumnWidths)
        {
            var text = new Node("column", window).AddComponent<Text>();
            text.FontSize = 14;
            var area = text.Node.GetOrAddComponent<Area>();
            area.Size = new(width - 10, 600);
            area.AnchoredPosition = new(columnStart + (width / 2), 0);
            columnStart += width;
        }

        window.AddComponent<ResourcesView>();
    }
}

public sealed class ResourcesView : Component
{
    public static readonly float[] ColumnWidths = [250, 320, 350, 180];

    private const int MaxLines = 30;
    private const int MaxLineLength = 42;
    private const string Sample = "Prefabs/Other/ShaderCooker";

    private readonly Stack<Node> _copies = [];
    private object? _sample;
    private int _table;

    protected override void OnFrame()
    {
        if (World.Input.WasPressed(Key.L))
            ResourceManagerEx.LoadPrefab(Sample, args => _sample = args[0]);
        if (World.Input.WasPressed(Key.U))
            ResourceManager.UnloadAsset(_sample);
        // A null result isn't pushed, so the stack holds only real copies for D to return, the
        // newest first.
        if (World.Input.WasPressed(Key.S) && CacheObjects.InstantiateWithPool("Sample", _sample) is { } copy)
            _copies.Push(copy);
        if (World.Input.WasPressed(Key.D) && _copies.TryPop(out var last))
            CacheObjects.DestoryPoolObject("Sample", last);

        // The sort keeps tables of equal length in their previous order, so the list doesn't jump
        // between frames.
        var tables = TemplateManager.TemplateDataDic.Values.OrderByDescending(table => table.GetAll().Length).ToArray();
        _table += (World.Input.WasPressed(Key.Down) ? 1 : 0) - (World.Input.WasPressed(Key.Up) ? 1 : 0);
        // Without tables the upper limit would be -1, below the lower one, and Clamp would throw;
        // Max makes it 0.
        _table = Math.Clamp(_table, 0, Math.Max(tables.Length - 1, 0));
        Show(0, "Tables", tables.Skip(_table).Select(table => $"{table.GetType().Name}  {table.GetAll().Length}"));
        Show(1, "Rows", tables.Skip(_table).Take(1).SelectMany(table => table.GetAll()).Select(Describe));
        Show(2, "Assets in use", CacheObjects.Describe());
        Show(3, "Open bundles",
            World.Bundles.Opened.Select(bundle => bundle.Name).Append($"\ncopies in the pool  {PoolManagerUtils.GetSize("Sample")}"));
    }

    /// <summary>
    /// Lists a row's writable properties and leaves out empty, null and zero values: 7, null, 0 and
    /// "sword" become "7, sword".
    /// </summary>
    private static string Describe(object row) =>
        string.Join(", ", row.GetType().GetProperties().Where(column => column.CanWrite)
            .Select(column => $"{column.GetValue(row)}")
            .Where(value => value is not ("" or "0")));

    private void Show(int column, string title, IEnumerable<string> lines)
    {
        var text = new StringBuilder($"<b>{title}</b>\n");
        string[] all = [.. lines];
        // Lines are cut before they are escaped, so that no escape sequence is split. Of 45 lines,
        // 30 are shown, followed by "… 15 more".
        text.AppendJoin('\n',
            all.Take(MaxLines).Select(line => Text.Escape(line.Length > MaxLineLength ? line[..MaxLineLength] + "…" : line)));
        if (all.Length > MaxLines)
            text.Append($"\n… {all.Length - MaxLines} more");
        Node.GetChild(column).GetComponent<Text>()!.Content = text.ToString();
    }
}
