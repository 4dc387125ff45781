using System.IO;
using Microsoft.Data.Sqlite;

namespace Orrin.LocalServer.Tests;

/// <summary>The database in a server's save folder.</summary>
internal sealed class SavedDocuments(string folder)
{
    public string File => Path.Combine(folder, "saves.db");

    /// <summary>Runs an SQL command and returns its first value, or null. Before the first save, there is no table.</summary>
    public object? Execute(string command)
    {
        using SqliteConnection database = Open();
        try
        {
            using var query = new SqliteCommand(command, database);
            return query.ExecuteScalar();
        }
        catch (SqliteException error) when (error.Message.Contains("no such table", StringComparison.Ordinal))
        {
            return null;
        }
    }

    /// <summary>Whether a document whose name starts with this contains a text.</summary>
    public bool Contains(string name, string text) =>
        Execute($"SELECT name FROM documents WHERE name LIKE '{name}%' AND instr(content, '{text}')") is string;

    /// <summary>Locks the database as another program does while it reads or, exclusively, while it writes.</summary>
    public IDisposable Lock(bool isExclusive)
    {
        SqliteConnection database = Open();
        using var begin = new SqliteCommand(isExclusive ? "BEGIN EXCLUSIVE" : "BEGIN; SELECT * FROM documents", database);
        begin.ExecuteScalar();
        return database;
    }

    private SqliteConnection Open()
    {
        var database = new SqliteConnection($"Data Source={File};Pooling=False");
        database.Open();
        return database;
    }
}
