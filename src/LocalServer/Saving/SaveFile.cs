using System.IO;
using System.Linq;
using System.Text.Json;
using System.Threading;
using System.Threading.Tasks;
using Microsoft.Data.Sqlite;

namespace Orrin.LocalServer.Saving;

/// <summary>
/// The database in which a server remembers: JSON documents by their names. All that has changed is written as one, so that a server that is killed leaves
/// one moment whole. A database that is damaged is set aside, and what can still be read of it goes into a new one. One that another program holds
/// is read later, and stays as it is until then. So does, for good, a document with which this server can do nothing.
/// </summary>
/// <param name="folder">Where it lies; null forgets everything.</param>
/// <param name="mayWrite">False while the folder belongs to another server.</param>
internal sealed class SaveFile(string? folder, Action<string> log, bool mayWrite = true) : IDisposable
{
    /// <summary>How the system's errors are numbered that tell of damage.</summary>
    private const int Corrupt = 11, NoDatabase = 26;

    private static readonly JsonSerializerOptions layout = new()
    {
        Converters = { new SavedValue() },
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };

    /// <summary>The game's server and its web service share a file, and only one of them may set it aside.</summary>
    private static readonly Lock turn = new();

    private readonly string file = Path.Combine(folder ?? "", "saves.db");

    /// <summary>The documents as they were read or given last. Also the lock for itself and <see cref="waiting"/>.</summary>
    private readonly Dictionary<string, string> known = [];

    /// <summary>The names of those that aren't written yet.</summary>
    private readonly HashSet<string> waiting = [];

    private readonly HashSet<string> useless = [];
    private Task writing = Task.CompletedTask;
    private volatile bool hasFailed;

    /// <summary>Whether what happens now would be lost with the server.</summary>
    public bool Forgets => folder is not null && (!mayWrite || hasFailed);

    /// <summary>Whether anything is written at all.</summary>
    public bool Keeps => folder is not null && mayWrite;

    /// <summary>Looks at what is there now; false while another program holds it.</summary>
    public bool Load()
    {
        Finish();
        return folder is null || Try(Fetch);
    }

    /// <summary>Takes all documents whose names begin like this.</summary>
    public void ReadAll<T>(string beginning, Action<T> use)
    {
        // Where somebody has copied one, the copy has the longer name.
        foreach (string name in known.Keys.Where(name => name.StartsWith(beginning, StringComparison.Ordinal)).OrderBy(static name => name.Length))
            Read(name, use);
    }

    /// <summary>Takes the document of that name, if there is one.</summary>
    public void Read<T>(string name, Action<T> use)
    {
        if (!known.TryGetValue(name, out string? content))
            return;
        try
        {
            use(JsonSerializer.Deserialize<T>(content, layout) ?? throw new JsonException("it is empty"));
        }
        catch (Exception error)
        {
            // Another server may know what to do with it.
            useless.Add(name);
            log($"{name} in {file} is of no use and stays as it is: {error.Message}");
        }
    }

    /// <summary>Whether there is such a document, but this server can do nothing with it.</summary>
    public bool IsUseless(string name) => useless.Contains(name);

    /// <summary>Writes soon, as one, and only what has changed since the last time. What can't be written now is written the next time.</summary>
    public void Write(params (string Name, object Content)[] documents)
    {
        if (!Keeps)
            return;
        var given = documents.Where(one => !IsUseless(one.Name)).Select(static one => (one.Name, Content: JsonSerializer.Serialize(one.Content, one.Content.GetType(), layout))).ToArray();
        lock (known)
        {
            foreach ((string name, string content) in given.Where(one => known.GetValueOrDefault(one.Name) != one.Content))
            {
                known[name] = content;
                waiting.Add(name);
            }
        }
        writing = writing.ContinueWith(_ => Try(Store), TaskScheduler.Default);
    }

    /// <summary>Waits until all is written.</summary>
    public void Finish() => writing.Wait();

    public void Dispose() => Finish();

    private static SqliteCommand Command(SqliteConnection database, string text, params string[] values)
    {
        SqliteCommand command = database.CreateCommand();
        command.CommandText = text;
        foreach ((int index, string value) in values.Index())
            command.Parameters.AddWithValue($"${index}", value);
        return command;
    }

    private static void Run(SqliteConnection database, string text, params string[] values)
    {
        using SqliteCommand command = Command(database, text, values);
        command.ExecuteNonQuery();
    }

    private static bool IsNew(SqliteConnection database)
    {
        using SqliteCommand command = Command(database, "SELECT count(*) FROM sqlite_master");
        return command.ExecuteScalar() is 0L;
    }

    private SqliteConnection Open()
    {
        var database = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false, DefaultTimeout = 2 }.ToString());
        database.Open();
        return database;
    }

    private bool Try(Action action)
    {
        lock (turn)
        {
            try
            {
                action();
                hasFailed = false;
                return true;
            }
            catch (SqliteException error) when (error.SqliteErrorCode is Corrupt or NoDatabase && mayWrite)
            {
                log($"{file} is damaged and set aside: {error.Message}");
                return SetAside() && Try(Store) && Try(action);
            }
            catch (Exception error) when (error is SqliteException or IOException or UnauthorizedAccessException)
            {
                if (!hasFailed)
                    log($"{file} can't be used now: {error.Message}");
                hasFailed = true;
                return false;
            }
        }
    }

    private void Fetch()
    {
        using SqliteConnection? database = File.Exists(file) ? Open() : null;
        if (database is null || IsNew(database))
        {
            foreach ((string name, string content) in OldFiles())
                Learn(name, content);
            return;
        }
        using SqliteCommand command = Command(database, "SELECT name, content FROM documents");
        using SqliteDataReader rows = command.ExecuteReader();
        while (rows.Read())
            Learn(rows.GetString(0), rows.GetString(1));

        void Learn(string name, string content)
        {
            if (!waiting.Contains(name))
                known[name] = content;
        }
    }

    private void Store()
    {
        Dictionary<string, string> all;
        string[] changed;
        lock (known)
            (all, changed) = (new(known), [.. waiting]);
        if (changed.Length == 0)
            return;
        Directory.CreateDirectory(folder!);
        using SqliteConnection database = Open();
        Run(database, "PRAGMA synchronous = full");
        using SqliteTransaction transaction = database.BeginTransaction();
        if (IsNew(database))
        {
            // It also holds the secrets of accounts.
            if (!OperatingSystem.IsWindows())
                File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
            Run(database, "CREATE TABLE documents (name TEXT PRIMARY KEY, content TEXT NOT NULL)");
            foreach ((string name, string content) in OldFiles())
                all.TryAdd(name, content);
            changed = [.. all.Keys];
        }
        foreach (string name in changed)
            Run(database, "INSERT OR REPLACE INTO documents VALUES ($0, $1)", name, all[name]);
        transaction.Commit();
        lock (known)
            waiting.RemoveWhere(name => known[name] == all.GetValueOrDefault(name));
    }

    /// <summary>Once each document was a file. They are taken over, and stay.</summary>
    private IEnumerable<(string Name, string Content)> OldFiles()
        => Directory.Exists(folder) ? Directory.GetFiles(folder, "*.json").Select(static file => (Path.GetFileNameWithoutExtension(file), File.ReadAllText(file))) : [];

    private bool SetAside()
    {
        try
        {
            File.Move(file, $"{file}.damaged-{DateTime.Now:yyyyMMdd-HHmmss}", overwrite: true);
            File.Delete(file + "-journal");
            lock (known)
                waiting.UnionWith(known.Keys);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            log($"{file} stays where it is: {error.Message}");
            return false;
        }
    }
}
