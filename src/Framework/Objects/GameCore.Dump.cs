/*
 * Writes the current scene and the views as text, replacing an existing file: for an object its
 * name, its properties and its table rows, then the objects it contains, by recursion.
 */
using System.IO;
using Orrin.Framework.Net.Log;

namespace Orrin.Framework.Objects;

// Writes the mirrored server state to a file, for debugging.
public partial class GameCore
{
    public void DumpStat(string fileName)
    {
        using var file = new StreamWriter(fileName);
        if (_scene != null)
            Dump(file, "scene", _scene);
        foreach (IGameObject view in _views.GetObjectList())
            Dump(file, $"view {view.GetIdent()}", view);
    }

    private static void Dump(TextWriter file, string name, IGameObject obj)
    {
        file.WriteLine(name);
        foreach (var (property, value) in obj.GetGameProps())
            file.WriteLine($"  {property} = {PacketLog.Describe(value)}");
        foreach (var (record, table) in obj.GetGameTables())
        {
            for (int row = 0; row < table.GetRowCount(); row++)
                file.WriteLine($"  {record} {row}: {PacketLog.Describe(table.GetRow(row))}");
        }
        // The name grows with the nesting: an object with ident 2 in the container "view 5" is
        // headed "view 5: 2".
        if (obj is IGameObjectContainer container)
            container.GetObjectList().ForEach(item => Dump(file, $"{name}: {item.GetIdent()}", item));
    }
}
