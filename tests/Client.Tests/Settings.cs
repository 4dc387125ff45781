using System.IO;
using System.Runtime.CompilerServices;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

// The log, the texts and the clock are shared by the process, so only one test class runs at a time.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Orrin.Client.Tests;

/// <summary>Creates a user folder for each test process, so that several can run at once.</summary>
internal static class UserFolder
{
    [ModuleInitializer]
    internal static void Create()
    {
        Texture.DecodesLazily = Bundles.SkipsGarbageCollection = true;
        string folder = Folders.UserData = Directory.CreateTempSubdirectory("orrin-tests").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
    }
}
