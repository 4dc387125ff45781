using Orrin.Client.Resources;

namespace Orrin.Client.Tables;

/// <summary>Loads the static tables at the start and keeps them, one for each table class.</summary>
public static class TemplateManager
{
    private const string Folder = "Configs/Tables/";

    private static readonly Dictionary<Type, TemplateData> s_tables = [];

    public static IReadOnlyDictionary<Type, TemplateData> TemplateDataDic => s_tables;

    /// <summary>
    /// Loads all tables except the texts, in parallel, and then calls <paramref name="callback"/>. Tables that can't be loaded are missing
    /// afterwards.
    /// </summary>
    public static void Init(Action? callback)
    {
        // Texts are loaded where they are needed.
        string[] paths = [.. TableSource.Assets
            .Where(asset => !asset.Key.IsAssignableTo(typeof(TextData)))
            .Select(asset => Folder + asset.Value)];
        int pending = paths.Length;
        s_tables.Clear();
        foreach (string path in paths)
        {
            ResourceManagerEx.LoadTemplateData(path, args =>
            {
                if (args[0] is TemplateData table)
                {
                    World.Current.Bundles.Run(() => InitTable(table, path), () => table).Then(_ => Finish(table));
                    return;
                }

                LogSystem.LogErrorFormat("Init template error! {0} not found", path);
                Finish(null);
            });
        }

        void Finish(TemplateData? table)
        {
            if (table != null)
                Register(table);
            if (--pending == 0)
                callback?.Invoke();
        }
    }

    /// <summary>The table, or null when it isn't loaded.</summary>
    public static T? GetTemplateData<T>() where T : TemplateData => (T?)s_tables.GetValueOrDefault(typeof(T));

    /// <summary>Adds an initialised table. If there is one of its class already, that one stays.</summary>
    public static void Register(TemplateData table) => s_tables.TryAdd(table.GetType(), table);

    /// <summary>Called on a worker thread.</summary>
    private static void InitTable(TemplateData table, string path)
    {
        try
        {
            table.Init();
        }
        catch (Exception exception)
        {
            LogSystem.LogErrorFormat("Init template error! path:{0}, exception is : \n {1} ", path, exception);
        }
    }
}
