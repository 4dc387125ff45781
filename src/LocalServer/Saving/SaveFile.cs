using System.IO;
using System.Linq;
using System.Text.Json;
using System.Threading.Tasks;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Orrin.LocalServer.Saving;

/// <summary>
/// A database with JSON documents by name. All changes are written together, so that a server that is killed leaves a consistent state. An
/// unreadable document is set aside, and doesn't stop the server.
/// </summary>
/// <param name="folder">The folder of the database; null saves nothing.</param>
/// <param name="mayWrite">Whether the database is written, or only read.</param>
internal sealed class SaveFile(string? folder, string name, Action<string> log, bool mayWrite = true) : IDisposable
{
    private static readonly JsonSerializerOptions s_layout =
        new() { Converters = { new SavedValue() }, RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true };

    /// <summary>The content of an unreadable document, until a new one replaces it.</summary>
    private const string Unreadable = "null";

    private readonly string _file = Path.Combine(folder ?? "", name + ".db");

    /// <summary>The latest content of each document. Also the lock for itself and <see cref="_unsaved"/>.</summary>
    private readonly Dictionary<string, string> _documents = [];
    private readonly HashSet<string> _unsaved = [];
    private Task _writing = Task.CompletedTask;
    private volatile bool _hasFailed;
    private bool _isDamaged;
    private bool _hasLostNames;

    /// <summary>Whether changes should be saved, but can't be written at the moment.</summary>
    public bool LosesChanges => folder is not null && (!mayWrite || _hasFailed);

    /// <summary>Whether anything is written at all.</summary>
    public bool IsWritable => folder is not null && mayWrite;

    /// <summary>Reads the database.</summary>
    /// <param name="files">
    /// Names or patterns of documents that earlier versions saved as files. These are imported into an empty database, and stay.
    /// </param>
    /// <exception cref="IOException">It can't be read now, for example because another program holds it.</exception>
    public void Load(params string[] files)
    {
        Dispose();
        _isDamaged = folder is not null && new FileInfo(_file) is { Exists: true, Length: > 0 } && !TryUse(_file, ReadAll);
        _hasLostNames |= _isDamaged && _documents.Count == 0;
        foreach (string old in _documents.Count == 0 && Directory.Exists(folder)
            ? files.SelectMany(document => Directory.GetFiles(folder, document + ".json"))
            : [])
            SetDocument(Path.GetFileNameWithoutExtension(old), File.ReadAllText(old));
    }

    /// <summary>Reads all documents whose names have this prefix.</summary>
    public void Read<T>(string prefix, Action<T> handle)
    {
        // The original comes before a copy that was made by hand, since the copy has the longer name.
        foreach (string document in _documents.Keys
            .Where(document => document.StartsWith(prefix, StringComparison.Ordinal))
            .OrderBy(static document => document.Length).ToArray())
        {
            try
            {
                if (JsonSerializer.Deserialize<T>(_documents[document], s_layout) is { } content)
                    handle(content);
            }
            catch (Exception error)
            {
                log($"{document} in {_file} can't be read and is kept under another name: {error.Message}");
                SetDocument($"damaged-{DateTime.Now:yyyyMMdd-HHmmss}-{document}", _documents[document]);
                SetDocument(document, Unreadable);
            }
        }
    }

    /// <summary>
    /// Whether a document was unreadable and hasn't been replaced yet. If even the names were unreadable, this holds for all names without
    /// a document.
    /// </summary>
    public bool HasLostDocument(string name)
    {
        lock (_documents)
            return _documents.GetValueOrDefault(name, _hasLostNames ? Unreadable : "") == Unreadable;
    }

    /// <summary>
    /// Writes the documents in the background, together, and only those that have changed. What can't be written now is written the next
    /// time.
    /// </summary>
    public void Write(params (string Name, object Content)[] documents)
    {
        if (!IsWritable)
            return;
        lock (_documents)
        {
            foreach ((string document, object content) in documents)
                SetDocument(document, JsonSerializer.Serialize(content, content.GetType(), s_layout));
            if (_unsaved.Count > 0 || _hasFailed)
                _writing = _writing.ContinueWith(_ => WriteChanges(), TaskScheduler.Default);
        }
    }

    /// <summary>Waits until nothing is being written.</summary>
    public void Dispose() => _writing.Wait();

    private static string Execute(SqliteConnection database, string text, string value = "")
    {
        using var command = new SqliteCommand(text, database);
        command.Parameters.AddWithValue("$value", value);
        return command.ExecuteScalar() as string ?? "";
    }

    private void SetDocument(string document, string content)
    {
        if (_documents.GetValueOrDefault(document) != content)
            _unsaved.Add(document);
        _documents[document] = content;
    }

    /// <summary>
    /// If some documents are damaged, others may be readable. Reading by the index skips damaged rows, and reading row by row avoids a
    /// damaged index.
    /// </summary>
    private void ReadAll(SqliteConnection database)
    {
        SqliteException? damage = null;
        var readable = new HashSet<string>(_unsaved);

        // Without this, nothing can be read from a database whose end is missing.
        Execute(database, "PRAGMA writable_schema = ON");
        foreach (string rows in (string[])["documents", "documents NOT INDEXED"])
        {
            string?[] names = JsonSerializer.Deserialize<string?[]>(
                Read($"SELECT json_group_array(CAST(name AS TEXT)) FROM {rows}") ?? "[]")!;
            foreach (string document in names.OfType<string>().Where(document => !readable.Contains(document)))
            {
                if (Read($"SELECT content FROM {rows} WHERE name = $value", document) is { Length: > 0 } content && readable.Add(document))
                    _documents[document] = content;
                else
                    _documents.TryAdd(document, Unreadable);
            }
        }
        if (damage is not null)
            throw damage;

        string? Read(string query, string value = "")
        {
            try
            {
                return Execute(database, query, value);
            }
            catch (SqliteException error)
            {
                damage = error;
                return null;
            }
        }
    }

    private void WriteChanges()
    {
        try
        {
            if (_isDamaged || !TryUse(_file, Update))
                Rebuild();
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
        lock (_documents)
            changed = _unsaved.ToDictionary(static document => document, document => _documents[document]);
        Execute(database, "CREATE TABLE IF NOT EXISTS documents (name TEXT PRIMARY KEY, content TEXT NOT NULL)");
        Execute(database, "INSERT OR REPLACE INTO documents SELECT key, value FROM json_each($value)", JsonSerializer.Serialize(changed));
        lock (_documents)
            _unsaved.ExceptWith(changed.Keys.Where(document => _documents[document] == changed[document]));
    }

    /// <summary>
    /// Writes all known documents into a new database, and only then sets the damaged one aside: if the disk is full, that is the only
    /// copy.
    /// </summary>
    private void Rebuild()
    {
        _isDamaged = true;
        lock (_documents)
            _unsaved.UnionWith(_documents.Keys);
        string newFile = _file + ".new";
        File.Delete(newFile);
        if (!TryUse(newFile, Update))
            throw new IOException($"{newFile} is damaged as soon as it is written.");
        File.Delete(_file + "-journal");
        File.Replace(newFile, _file, $"{_file}.damaged-{DateTime.Now:yyyyMMdd-HHmmss}");
        _isDamaged = false;
        log($"{_file} was damaged and is set aside.");
    }

    /// <summary>
    /// False if the database is damaged. A file that ends within a page causes a short read, and a missing table a general error.
    /// </summary>
    /// <exception cref="IOException">It can't be used now, for example because another program holds it, or the disk is full.</exception>
    private bool TryUse(string path, Action<SqliteConnection> action)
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
