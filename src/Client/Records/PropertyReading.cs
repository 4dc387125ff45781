/*
 * Turns the queries that report success into plain values, so a missing property looks the same as
 * one that holds 0 or an empty text.
 */
using Orrin.Framework.Objects;

namespace Orrin.Client.Records;

/// <summary>Reads properties that may be missing.</summary>
internal static class PropertyReading
{
    extension(IGameObject obj)
    {
        public int Int(string name) => obj.QueryPropInt(name, out int value) ? value : 0;

        public long Long(string name) => obj.QueryPropInt64(name, out long value) ? value : 0;

        public string Text(string name) => obj.QueryPropString(name, out string value) ? value : "";
    }
}
