namespace Orrin.Packer.Importers;

/// <summary>Files that are packed unchanged. The folder content/Assets is laid out like the asset names.</summary>
internal sealed class PlainAssetImporter : Importer
{
    private const string Folder = "content/Assets/";

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder);

    public override void Import(PackJob job) => job.Add(job.Name[Folder.Length..], job.ReadBytes(job.Name));
}

/// <summary>Files that are installed beside the program, unpacked, such as the version data and the list of servers.</summary>
internal sealed class PlainFileImporter : Importer
{
    private const string Folder = "content/Packaged/";

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder);

    public override void Import(PackJob job) => job.AddPlainFile(job.Name[Folder.Length..], job.ReadBytes(job.Name));
}
