/*
 * Writes the damage of buffs to a text file in the user data folder, one line for each call that
 * finds its object. Creating the instance deletes the file of an earlier run, and the writer is
 * opened by the first call made with logging on.
 */
using System.IO;
using Orrin.Engine.Platform;

namespace Orrin.Client.Combat;

/// <summary>Logs the damage of buffs, for developers. The chat command "/Log" switches it on.</summary>
public sealed class HurtOutPut
{
    private StreamWriter? _writer;

    private HurtOutPut()
    {
        if (File.Exists(path))
            File.Delete(path);
    }

    public static HurtOutPut Instance => field ??= new();

    public bool log { get; set; }

    private static string path => Path.Combine(Folders.UserData, "HurtOutPut.txt");

    public void InPutHurt(string hurt, string obj)
    {
        if (!log || obj.Length == 0)
            return;
        _writer ??= new(path) { AutoFlush = true };
        if (ObjectManager.FindObject(obj) is { } target)
            _writer.WriteLine(
                $"{(target is CNpcObject { mNpcInfo: { } row } ? TextManager.GetNameString(row.ID) : target.Name)}：\t{hurt}");
    }
}
