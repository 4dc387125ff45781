/*
 * Turns the command line into one of three tasks: packing a project, listing its sounds, or
 * completing a published folder. Main picks the task by the shape of the arguments, and Pack and
 * Publish translate their results into exit codes. These are 0 for success, 1 for faults in the
 * content, 2 for wrong usage and 3 for an unexpected error while packing.
 */
using System.Diagnostics;
using System.Linq;
using Orrin.Packer.Publishing;
using Orrin.Packer.Sounds;

namespace Orrin.Packer;

internal static class Program
{
    private static int Main(string[] arguments)
    {
        // This has to come before the plain form, which also has two arguments: the project would
        // otherwise be packed into a store named "--sounds".
        if (arguments is [var project, "--sounds"])
        {
            SoundFigures.Print(project, Console.Out);
            return 0;
        }

        if (arguments is ["--publish", var folder, var store, var packages])
            return Publish(folder, store, packages);

        if (arguments.Length != 2)
        {
            Console.Error.WriteLine("""
                usage: Orrin.Packer PROJECT STORE
                Packs what has changed in the project's content into the store of packaged files.
                       Orrin.Packer PROJECT --sounds
                Lists all sounds: seconds, loudness and peak.
                       Orrin.Packer --publish FOLDER STORE PACKAGES
                Adds the store and the licences to a published program. PACKAGES is where this machine keeps those of NuGet.
                """);
            return 2;
        }

        try
        {
            return Pack(arguments[0], arguments[1]);
        }
        catch (Exception error)
        {
            // Without this line, a build would only show the exit code. It is a warning, since the build may try again.
            Console.Error.WriteLine($"Orrin.Packer : warning : {error.ToString().ReplaceLineEndings(" ")}");
            return 3;
        }
    }

    private static int Publish(string folder, string store, string packages)
    {
        try
        {
            Publication.Complete(folder, store, packages);
            return 0;
        }
        catch (PackException fault)
        {
            Console.Error.WriteLine(fault);
            return 1;
        }
    }

    private static int Pack(string project, string store)
    {
        var watch = Stopwatch.StartNew();
        var result = new PackRun(project, store).Run();
        // Warnings go to the error stream as well, but only faults make the exit code 1. Faults
        // can appear even if no job ran, since references between assets are checked each time.
        foreach (string fault in result.Faults.Concat(result.Warnings))
            Console.Error.WriteLine(fault);
        if (result.Ran > 0)
            Console.WriteLine(
                $"packed {result.Ran} of {result.Jobs} sources into {result.WrittenBundles} bundles in {watch.Elapsed.TotalSeconds:0.0} s");
        return result.Faults.Any() ? 1 : 0;
    }
}
