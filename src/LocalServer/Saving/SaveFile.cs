using System.IO;
using System.Linq;
using System.Text.Json;
using System.Threading.Tasks;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Orrin.LocalServer.Saving;

/// <summary>
/// A database in which a server remembers: JSON documents by their names. All that has changed is written as one, so that a server that is
/// killed leaves one moment whole. Whatever makes no sense is kept beside what takes its place, and keeps nobody out.
/// </summary>
/// <param name="folder">Where it lies; null forgets everything.</param>
/// <param name="mayWrite">False while the folder belongs to another server.</param>
internal sealed class SaveFile(string? folder, string name, Action<string> log, bool mayWrite = true) : IDisposable
{
    private static readonly JsonSerializerOptions s_layout =
        new() { Converters = { new SavedValue() }, RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    /// <summary>What stands for a document that makes no sense, until there is another.</summary>
    private const string Lost = "null";

    private readonly string _file = Path.Combine(folder ?? "", name + ".db");

    /// <summary>The documents as they were read or given last. Also the lock for itself and <see cref="_unsaved"/>.</summary>
    private readonly Dictionary<string, string> _known = [];
    private readonly HashSet<string> _unsaved = [];
    private Task _writing = Task.CompletedTask;
    private volatile bool _hasFailed;
    private bool _isDamaged;
    private bool _hasLostAll;

    /// <summary>Whether what happens now would be lost with the server.</summary>
    public bool LosesChanges => folder is not null && (!mayWrite || _hasFailed);

    /// <summary>Whether anything is written at all.</summary>
    public bool IsWritable => folder is not null && mayWrite;

    /// <summary>Looks at what is there now.</summary>
    /// <param name="files">The documents that once were files. They are taken over, and stay.</param>
    /// <exception cref="IOException">Another program holds it.</exception>
    public void Load(params string[] files)
    {
        Dispose();
        _isDamaged = new FileInfo(_file) is { Exists: true, Length: > 0 } && !Use(_file, Fetch);
        _hasLostAll |= _isDamaged && _known.Count == 0;
        foreach (string old in _known.Count == 0 && Directory.Exists(folder)
            ? files.SelectMany(one => Directory.GetFiles(folder, one + ".json"))
            : [])
            Keep(Path.GetFileNameWithoutExtension(old), File.ReadAllText(old));
    }

    /// <summary>Takes all documents whose names begin like this.</summary>
    public void Read<T>(string beginning, Action<T> use)
    {
        // Where somebody has copied one, the copy has the longer name.
        foreach (string one in _known.Keys
            .Where(one => one.StartsWith(beginning, StringComparison.Ordinal))
            .OrderBy(static one => one.Length).ToArray())
        {
            try
            {
                if (JsonSerializer.Deserialize<T>(_known[one], s_layout) is { } content)
                    use(content);
            }
            catch (Exception error)
            {
                log($"{one} in {_file} is of no use and set aside: {error.Message}");
                Keep($"damaged-{DateTime.Now:yyyyMMdd-HHmmss}-{one}", _known[one]);
                Keep(one, Lost);
            }
        }
    }

    /// <summary>
    /// Whether a document was there that made no sense, and nothing has taken its place yet. Where not even their names could be read, any
    /// may have been there.
    /// </summary>
    public bool HasLostDocument(string name)
    {
        lock (_known)
            return _known.GetValueOrDefault(name, _hasLostAll ? Lost : "") == Lost;
    }

    /// <summary>
    /// Writes soon, as one, and only what has changed since the last time. What can't be written now is written the next time.
    /// </summary>
    public void Write(params (string Name, object Content)[] documents)
    {
        if (!IsWritable)
            return;
        lock (_known)
        {
            foreach ((string one, object content) in documents)
                Keep(one, JsonSerializer.Serialize(content, content.GetType(), s_layout));
            if (_unsaved.Count > 0 || _hasFailed)
                _writing = _writing.ContinueWith(_ => Store(), TaskScheduler.Default);
        }
    }

    /// <summary>Waits until all is written.</summary>
    public void Dispose() => _writing.Wait();

    private static string Run(SqliteConnection database, string text, string value = "")
    {
        using var command = new SqliteCommand(text, database);
        command.Parameters.AddWithValue("$value", value);
        return command.ExecuteScalar() as string ?? "";
    }

    private void Keep(string one, string content)
    {
        if (_known.GetValueOrDefault(one) != content)
            _unsaved.Add(one);
        _known[one] = content;
    }

    /// <summary>
    /// Where one is damaged, the others may be whole. The index leads past damaged rows, and going from row to row past a damaged index.
    /// </summary>
    private void Fetch(SqliteConnection database)
    {
        SqliteException? damage = null;
        var whole = new HashSet<string>(_unsaved);

        // Otherwise nothing at all is read of one that has lost its end.
        Run(database, "PRAGMA writable_schema = ON");
        foreach (string rows in (string[])["documents", "documents NOT INDEXED"])
        {
            string?[] names = JsonSerializer.Deserialize<string?[]>(
                Read($"SELECT json_group_array(CAST(name AS TEXT)) FROM {rows}") ?? "[]")!;
            foreach (string one in names.OfType<string>().Where(one => !whole.Contains(one)))
            {
                if (Read($"SELECT content FROM {rows} WHERE name = $value", one) is { Length: > 0 } content && whole.Add(one))
                    _known[one] = content;
                else
                    _known.TryAdd(one, Lost);
            }
        }
        if (damage is not null)
            throw damage;

        string? Read(string query, string value = "")
        {
            try
            {
                return Run(database, query, value);
            }
            catch (SqliteException error)
            {
                damage = error;
                return null;
            }
        }
    }

    private void Store()
    {
        try
        {
            if (_isDamaged || !Use(_file, Update))
                Renew();
            _hasFailed = false;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            if (!_hasFailed)
                log(error.Message);
            _hasFailed = true;
        }
    }

    private void Update(SqliteConnection database)
    {
        Dictionary<string, string> changed;
        lock (_known)
            changed = _unsaved.ToDictionary(static one => one, one => _known[one]);
        Run(database, "CREATE TABLE IF NOT EXISTS documents (name TEXT PRIMARY KEY, content TEXT NOT NULL)");
        Run(database, "INSERT OR REPLACE INTO documents SELECT key, value FROM json_each($value)", JsonSerializer.Serialize(changed));
        lock (_known)
            _unsaved.ExceptWith(changed.Keys.Where(one => _known[one] == changed[one]));
    }

    /// <summary>
    /// All that is known of a damaged database goes into a new one. Only then it is set aside: where the disk is full, nothing else has it.
    /// </summary>
    private void Renew()
    {
        _isDamaged = true;
        lock (_known)
            _unsaved.UnionWith(_known.Keys);
        string renewed = _file + ".new";
        File.Delete(renewed);
        if (!Use(renewed, Update))
            throw new IOException($"{renewed} is damaged as soon as it is written.");
        File.Delete(_file + "-journal");
        File.Replace(renewed, _file, $"{_file}.damaged-{DateTime.Now:yyyyMMdd-HHmmss}");
        _isDamaged = false;
        log($"{_file} was damaged and is set aside.");
    }

    /// <summary>False when it is damaged. One that ends within a page is read too short, and one without its table is an error.</summary>
    /// <exception cref="IOException">It can't be used at this moment: another program holds it, or the disk is full.</exception>
    private bool Use(string path, Action<SqliteConnection> action)
    {
        try
        {
            Directory.CreateDirectory(folder!);
            using var database = new SqliteConnection($"Data Source=\"{path}\";Pooling=False;Default Timeout=5");
            database.Open();
            action(database);
            return true;
        }
        catch (SqliteException error) when (error.SqliteErrorCode is raw.SQLITE_CORRUPT or raw.SQLITE_NOTADB or raw.SQLITE_ERROR
            || error.SqliteExtendedErrorCode == raw.SQLITE_IOERR_SHORT_READ)
        {
            return false;
        }
        catch (SqliteException error)
        {
            throw new IOException($"{path} can't be used now: {error.Message}", error);
        }
    }
}
