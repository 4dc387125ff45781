using Orrin.Client.Resources;

namespace Orrin.Client.Tables;

/// <summary>Loads the static tables at start and holds them for the whole run, one for each table class.</summary>
public static class TemplateManager
{
    private const string Folder = "Configs/Tables/";

    private static readonly Dictionary<Type, TemplateData> s_tables = [];

    public static IReadOnlyDictionary<Type, TemplateData> TemplateDataDic => s_tables;

    /// <summary>
    /// Asks for all tables anew and at once, and calls back when the last answer is there. Tables that can't be loaded stay away.
    /// </summary>
    public static void Init(Action? callback)
    {
        // Texts are loaded by the features that show them.
        string[] paths = [.. TableSource.Assets
            .Where(asset => !asset.Key.IsAssignableTo(typeof(TextData)))
            .Select(asset => Folder + asset.Value)];
        int awaited = paths.Length;
        s_tables.Clear();
        foreach (string path in paths)
        {
            ResourceManagerEx.LoadTemplateData(path, args =>
            {
                if (args[0] is TemplateData table)
                {
                    World.Current.Bundles.Run(() => Ready(table, path), () => table).Then(_ => Finish(table));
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
            if (--awaited == 0)
                callback?.Invoke();
        }
    }

    /// <summary>The table, or null when it isn't loaded.</summary>
    public static T? GetTemplateData<T>() where T : TemplateData => (T?)s_tables.GetValueOrDefault(typeof(T));

    /// <summary>Adds a table that is ready for look-ups. The first of a class stays.</summary>
    public static void Register(TemplateData table) => s_tables.TryAdd(table.GetType(), table);

    /// <summary>Runs on a worker.</summary>
    private static void Ready(TemplateData table, string path)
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
