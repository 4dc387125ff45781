using System.IO;
using System.Linq;
using System.Reflection;
using System.Text.Json;

namespace Orrin.Data.Tables;

/// <summary>
/// The tables in their source form: lists of rows in the JSON files of the folder "Tables", and texts in the files of the folder "Texts".
/// The local server reads them directly. For clients, the packer stores them, except for the server's own tables.
/// </summary>
/// <remarks>
/// A table may be spread over files: the rows of "ItemClient.Shops.json" follow those of "ItemClient.json". Without a file it has no rows.
/// </remarks>
public sealed class TableSource
{
    private readonly string _content;
    private readonly TableSource? _game;
    private readonly Dictionary<Type, TemplateData> _tables = [];
    private readonly List<(string Path, List<object> Rows)> _files = [];
    private readonly Dictionary<string, string[]> _folders = [];

    /// <param name="content">The folder above "Tables" and "Texts".</param>
    /// <param name="game">The game's tables, to whose rows the server's own tables refer.</param>
    public TableSource(string content, TableSource? game = null)
    {
        if (!Directory.Exists(Path.Combine(content, "Tables")))
            throw new DirectoryNotFoundException($"\"{content}\" has no folder \"Tables\".");
        (_content, _game) = (content, game);
    }

    /// <summary>Every table that is stored for the game, with the name of its asset below "Configs/Tables".</summary>
    public static IReadOnlyDictionary<Type, string> Assets { get; } =
        (from type in typeof(TableSource).Assembly.GetTypes()
         where type.IsSubclassOf(typeof(TemplateData))
         let asset = type.GetCustomAttribute<AssetAttribute>()
         where asset is not null
         orderby asset.Name
         select (type, asset.Name)).ToDictionary();

    public T Get<T>() where T : TemplateData => (T)Get(typeof(T));

    /// <summary>The table, ready for look-ups. It is read on first use.</summary>
    /// <exception cref="TableException">A file of the table is wrong.</exception>
    public TemplateData Get(Type type)
    {
        if (!_tables.TryGetValue(type, out var table))
        {
            table = Read(type);
            table.Init();
            _tables.Add(type, table);
        }

        return table;
    }

    /// <summary>Reads all tables of the game and returns their errors.</summary>
    public IReadOnlyList<TableFault> FindFaults() => FindFaults(Assets.Keys);

    /// <summary>Reads these tables and returns their errors. A file that belongs to none of them is an error, too.</summary>
    public IReadOnlyList<TableFault> FindFaults(IEnumerable<Type> tables) =>
        [.. FindStrayFiles(tables).Concat(tables.SelectMany(FaultsOf)).Distinct()];

    private IEnumerable<TableFault> FindStrayFiles(IEnumerable<Type> tables) =>
        from folder in new DirectoryInfo(_content).EnumerateDirectories()
        where folder.Name is "Tables" or "Texts"
        from file in folder.EnumerateFiles("*", SearchOption.AllDirectories)
            .Select(file => file.FullName)
            .Except(tables.SelectMany(FilesOf))
        select new TableFault(NameInContent(file), 0, "there is no such table");

    private IEnumerable<TableFault> FaultsOf(Type type)
    {
        try
        {
            var table = Get(type);
            return [.. table.FindFaults().Select(found => FaultAt(found.Row, type, found.Fault)), .. FindMissingRows(table)];
        }
        catch (TableException exception)
        {
            return exception.Faults;
        }
    }

    private IEnumerable<TableFault> FindMissingRows(TemplateData table) =>
        from row in table.GetAll()
        from reference in References.Of(row)
        where !reference.Tables.Any(other => SourceOf(other).Get(other).HasKey(reference.Key))
        select FaultAt(row, table.GetType(), $"{reference.Column}: \"{reference.Key}\" is no row of {string.Join(" or ", reference.Tables.Select(static table => Path.GetFileName(NameOf(table))))}");

    private TableSource SourceOf(Type table) => _game is not null && Assets.ContainsKey(table) ? _game : this;

    private TemplateData Read(Type type)
    {
        var table = (TemplateData)Activator.CreateInstance(type)!;
        var rows = new List<object>();
        var faults = new List<TableFault>();
        foreach (string path in FilesOf(type))
            ReadRows(path, table.RowType, rows, faults);
        if (faults.Count > 0)
            throw new TableException(faults);
        table.Build(rows);
        return table;
    }

    private void ReadRows(string path, Type rowType, List<object> rows, List<TableFault> faults)
    {
        string file = NameInContent(path);
        List<object> own = [];
        try
        {
            foreach (var (index, readRow) in RowFile.Read(path, rowType).Index())
            {
                try
                {
                    var row = readRow();
                    row.Init();
                    own.Add(row);
                }
                catch (JsonException exception)
                {
                    faults.Add(new(file, RowFile.LineOf(path, rowType, index) + (int)(exception.LineNumber ?? 0),
                        RowFile.Explain(exception, rowType)));
                }
                catch (Exception exception)
                {
                    faults.Add(new(file, RowFile.LineOf(path, rowType, index),
                        "its derived columns can't be filled. " + exception.Message));
                }
            }
        }
        catch (JsonException exception)
        {
            faults.Add(
                new(file, 1 + (int)(exception.LineNumber ?? 0), "this is no list of rows. " + exception.Message.Split(" LineNumber: ")[0]));
        }
        rows.AddRange(own);
        _files.Add((path, own));
    }

    private IEnumerable<string> FilesOf(Type type)
    {
        var (path, suffix) = type.IsAssignableTo(typeof(TextData))
            ? (Path.Combine(_content, "Texts", Path.GetFileName(NameOf(type))), ".txt")
            : (Path.Combine(_content, "Tables", NameOf(type)), ".json");
        string folder = Path.GetDirectoryName(path)!, start = Path.Combine(folder, Path.GetFileName(path) + ".");
        if (!_folders.TryGetValue(folder, out string[]? files))
            _folders.Add(folder, files = Directory.Exists(folder) ? Directory.GetFiles(folder) : []);
        return files.Where(file => file.StartsWith(start, StringComparison.Ordinal) && file.EndsWith(suffix, StringComparison.Ordinal))
            .OrderBy(Path.GetFileNameWithoutExtension);
    }

    private static string NameOf(Type table) => Assets.GetValueOrDefault(table, table.Name);

    private string NameInContent(string path) => Path.GetRelativePath(_content, path).Replace('\\', '/');

    /// <summary>Creates the error for a row of a table or, without a row, for the whole table.</summary>
    public TableFault FaultAt(object? row, Type table, string text)
    {
        if (row is null)
            return new($"Tables/{NameOf(table)}.json", 0, text);
        var (path, rows) = _files.Find(file => file.Rows.Contains(row));
        return new(NameInContent(path), RowFile.LineOf(path, row.GetType(), rows.IndexOf(row)), text);
    }
}
