using System.IO;
using System.Runtime.CompilerServices;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

// The log, the texts and the clock are the process's, so test classes take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Orrin.Client.Tests;

/// <summary>Each process of tests has a player's folder of its own, so that several can run at once.</summary>
internal static class OwnFolder
{
    [ModuleInitializer]
    internal static void Make()
    {
        Texture.DecodesLazily = Bundles.SkipsGarbageCollection = true;
        string folder = Folders.UserData = Directory.CreateTempSubdirectory("orrin-tests").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
    }
}
