using System.Xml;
using System.Xml.Linq;

namespace Orrin.Packer;

/// <summary>
/// Makes assets of one kind, from source files or in code. All importer classes of this assembly are found automatically. Jobs run in
/// parallel, and run again when their code or something that they have read has changed.
/// </summary>
public abstract class Importer
{
    /// <summary>
    /// The folders with code that affects the assets, such as the classes that are stored. Code of the packer itself is found
    /// automatically.
    /// </summary>
    public virtual IReadOnlyList<string> Code => [];

    /// <summary>One name for each job, such as the path of the file that it packs: "content/Windows/LoginPanel.xml".</summary>
    public abstract IEnumerable<string> FindJobs(SourceTree sources);

    /// <summary>
    /// Packs one job. For an error in the source files, throws a <see cref="PackException"/> or calls
    /// <see cref="PackJob.Fail(string, string, int, int)"/>.
    /// </summary>
    public abstract void Import(PackJob job);

    /// <summary>The root element of the file that the job is named after. Its elements have line numbers, for messages.</summary>
    protected static XElement ReadXml(PackJob job)
    {
        try
        {
            return XDocument.Parse(job.ReadText(job.Name), LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException error)
        {
            throw new PackException(job.Name, error.Message, error.LineNumber, error.LinePosition);
        }
    }
}
