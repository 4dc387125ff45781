/*
 * Writes the text that credits the packages a published program uses. Collect walks through the
 * packages that FindPackages reads from the program's list, takes owner and licence from each
 * package's nuspec file, and gathers one line per work and the full texts below. Choose looks up
 * texts embedded in this assembly and adds them to the dictionary that Collect passes in. A
 * licence that can't be settled ends the whole collection with an exception, so no incomplete text
 * is returned.
 */
using System.IO;
using System.Linq;
using System.Text.Json;
using System.Xml.Linq;

namespace Orrin.Packer.Publishing;

/// <summary>The licences of the works of others in a published folder.</summary>
internal static class Licences
{
    private const string PublicDomain = "public domain";

    /// <summary>The typeface is embedded in the game, so the published folder doesn't list its package.</summary>
    private const string TypefacePackage = "Avalonia.Fonts.Inter";

    /// <summary>Works that packages contain without naming their licence.</summary>
    private static readonly Dictionary<string, (string Work, string Licence)> s_undeclared = new()
    {
        [TypefacePackage] = ("Inter, Copyright 2020 The Inter Project Authors (https://github.com/rsms/inter)", "OFL-1.1"),
        ["ppy.SDL3-CS"] = ("SDL, Copyright (C) 1997-2026 Sam Lantinga", "Zlib"),
        ["SQLitePCLRaw.lib.e_sqlite3"] = ("SQLite, by D. Richard Hipp and others", PublicDomain),
        ["StbTrueTypeSharp"] = ("StbTrueTypeSharp, after stb_truetype by Sean Barrett", PublicDomain),
    };

    /// <summary>Throws a <see cref="PackException"/> if the licence of a package is unknown, or its text isn't here.</summary>
    /// <param name="list">The file beside a program that lists its packages.</param>
    /// <param name="packages">Where this machine keeps packages.</param>
    public static string Collect(string list, string packages)
    {
        var works = new List<(string Name, string Licence)>();
        var texts = new SortedDictionary<string, string>(StringComparer.Ordinal);
        foreach (var (name, place) in FindPackages(list, packages))
        {
            // Elements are found by their local name because the XML namespace of nuspec files
            // differs between versions of the format. Single throws unless the folder holds
            // exactly one such file.
            var about = XDocument.Load(Directory.GetFiles(place, "*.nuspec").Single()).Descendants()
                .ToLookup(static element => element.Name.LocalName, StringComparer.Ordinal);
            string owner = (about["copyright"].FirstOrDefault() ?? about["authors"].First()).Value;
            var licence = about["license"].FirstOrDefault();
            bool isUndeclared = s_undeclared.TryGetValue(name, out var undeclared);
            if (licence?.Attribute("type")?.Value == "file")
            {
                works.Add(($"{name}, {owner}", "its own, below"));
                texts[name] = File.ReadAllText(Path.Combine(place, licence.Value));
            }
            else if (licence != null)
            {
                // The text is stored under the licence's name, so ten packages with one licence
                // share one text. A licence that comes as a file is stored under the package's
                // name instead.
                works.Add(($"{name}, {owner}", Choose(name, licence.Value, texts)));
            }
            else if (!isUndeclared)
            {
                throw new PackException(name, "names no licence; find it, and add it to Licences.cs");
            }

            // This isn't part of the chain above: a package can name its own licence and still
            // contain a listed work, and then it gets two lines. Works in the public domain need
            // no text.
            if (isUndeclared)
                works.Add((undeclared.Work, undeclared.Licence == PublicDomain ? PublicDomain : Choose(name, undeclared.Licence, texts)));
            foreach (string notices in Directory.GetFiles(place, "*NOTICES*"))
                texts[$"What {name} brings along"] = File.ReadAllText(notices);
        }

        // Works keep the order of the package list, while texts are sorted by title. Of several
        // equal texts, the one whose title sorts first stays.
        return "Orrin brings along the work of others. Thank you!\n\n"
            + string.Concat(works.Select(static work => $"  {work.Name}: {work.Licence}\n"))
            + string.Concat(texts
                .DistinctBy(static text => text.Value)
                .Select(static text => $"\n\n{text.Key}\n{new string('=', text.Key.Length)}\n\n{text.Value.Trim()}\n"));
    }

    private static IEnumerable<(string Name, string Place)> FindPackages(string file, string packages)
    {
        using var list = JsonDocument.Parse(File.ReadAllText(file));
        foreach (var library in list.RootElement.GetProperty("libraries").EnumerateObject())
        {
            const string runtime = "runtimepack.";
            if (library.Value.GetProperty("type").GetString() is not ("package" or "runtimepack"))
                continue;
            // Keys have the form NAME/VERSION. "runtimepack.Some.Pack/VERSION" becomes the folder
            // "some.pack/VERSION", in lower case as NuGet names its folders, which matters where
            // file names are case-sensitive.
            string[] name = library.Name.Replace(runtime, "", StringComparison.Ordinal).Split('/');
            yield return (name[0], Path.Combine(packages, name[0].ToLowerInvariant(), name[1]));
        }

        // Any version will do: all have the same owners.
        yield return (TypefacePackage, Directory.GetDirectories(Path.Combine(packages, TypefacePackage.ToLowerInvariant())).First());
    }

    /// <summary>The first of a choice of licences whose text is here.</summary>
    private static string Choose(string package, string licences, SortedDictionary<string, string> texts)
    {
        // For "A OR B" with only the text of B embedded, this returns B. No other operator is
        // split, so "A AND B" is looked up as a single name.
        foreach (string licence in licences.Split(" OR "))
        {
            using var text = typeof(Licences).Assembly.GetManifestResourceStream($"Licences.{licence}");
            if (text == null)
                continue;
            texts[licence] = new StreamReader(text).ReadToEnd();
            return licence;
        }

        throw new PackException(package, $"has the licence {licences}, whose text is missing in tools/Packer/Publishing/Licences");
    }
}
