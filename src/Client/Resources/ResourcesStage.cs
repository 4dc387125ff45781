using System.Linq;
using System.Text;
using Orrin.Client.App;
using Orrin.Client.Tables;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Stages;
using Orrin.Engine.Windows;

namespace Orrin.Client.Resources;

/// <summary>
/// The asset store at work: loads all tables, then shows their rows, the loaded assets with their uses, open bundles and pools. The keys L and U
/// load an asset and give it back, S and D take a copy out of a pool and return it.
/// </summary>
public sealed class ResourcesStage : Stage
{
    public override void Build()
    {
        var camera = new Node("UICamera") { Tag = "UICamera" }.AddComponent<Camera>();
        camera.IsOrthographic = true;
        camera.Clear = CameraClear.Color;
        camera.Background = new Color(0.08f, 0.13f, 0.13f);

        Config.assetLoadFrom = AssetLoadFrom.Bundle;
        Config.mbDynamicRes = true;
        GameLoader.Create();
        PoolManagerUtils.Init();
        TemplateManager.Init(null);

        var window = new Node("window");
        window.AddComponent<Canvas>();
        for (int column = 0; column < ResourcesView.Columns; column++)
        {
            var text = new Node($"column {column}", window).AddComponent<Text>();
            text.FontSize = 14;
            var area = text.Node.GetOrAddComponent<Area>();
            area.Size = new(360, 600);
            area.AnchoredPosition = new((column - 1) * 370, 0);
        }

        window.AddComponent<ResourcesView>();
    }
}

public sealed class ResourcesView : Component
{
    public const int Columns = 3;
    private const int MostLines = 30;
    private const string Sample = "Prefabs/Other/ShaderCooker";

    private readonly Stack<Node> _copies = [];
    private object? _sample;

    protected override void OnFrame()
    {
        if (World.Input.WasPressed(Key.L))
            ResourceManagerEx.LoadPrefab(Sample, args => _sample = args[0]);
        if (World.Input.WasPressed(Key.U))
            ResourceManager.UnloadAsset(_sample);
        if (World.Input.WasPressed(Key.S) && CacheObjects.InstantiateWithPool("Sample", _sample) is { } copy)
            _copies.Push(copy);
        if (World.Input.WasPressed(Key.D) && _copies.TryPop(out var last))
            CacheObjects.DestoryPoolObject("Sample", last);

        Show(0, "Tables", TemplateManager.TemplateDataDic.Values.OrderByDescending(table => table.GetAll().Length)
            .Select(table => $"{table.GetType().Name}  {table.GetAll().Length}"));
        Show(1, "Assets in use", CacheObjects.Describe());
        Show(2, "Open bundles", World.Bundles.Opened.Select(bundle => bundle.Name).Append($"\ncopies in the pool  {PoolManagerUtils.GetSize("Sample")}"));
    }

    private void Show(int column, string title, IEnumerable<string> lines)
    {
        var text = new StringBuilder($"<b>{title}</b>\n");
        string[] all = [.. lines];
        text.AppendJoin('\n', all.Take(MostLines).Select(Text.Escape));
        if (all.Length > MostLines)
            text.Append($"\n… {all.Length - MostLines} more");
        Node.GetChild(column).GetComponent<Text>()!.Content = text.ToString();
    }
}
