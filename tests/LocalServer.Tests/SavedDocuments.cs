using System.IO;
using Microsoft.Data.Sqlite;

namespace Orrin.LocalServer.Tests;

/// <summary>The database of a server that has been stopped.</summary>
internal sealed class SavedDocuments(string folder)
{
    private const int NoSuchTable = 1;

    public string File => Path.Combine(folder, "saves.db");

    /// <summary>Runs an SQL command and returns its first value; null if nothing has been saved yet.</summary>
    public object? Ask(string command)
    {
        using SqliteConnection database = Open();
        try
        {
            using var asked = new SqliteCommand(command, database);
            return asked.ExecuteScalar();
        }
        catch (SqliteException error) when (error.SqliteErrorCode == NoSuchTable)
        {
            return null;
        }
    }

    /// <summary>Whether a document whose name begins like this contains these words.</summary>
    public bool Has(string name, string words) =>
        Ask($"SELECT name FROM documents WHERE name LIKE '{name}%' AND instr(content, '{words}')") is string;

    /// <summary>Locks the database, as another program does that reads or changes it.</summary>
    public IDisposable Occupy(bool isChanging)
    {
        SqliteConnection database = Open();
        using var begin = new SqliteCommand(isChanging ? "BEGIN EXCLUSIVE" : "BEGIN; SELECT * FROM documents", database);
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
