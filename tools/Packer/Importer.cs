using System.Xml;
using System.Xml.Linq;

namespace Orrin.Packer;

/// <summary>
/// Turns authored files of one kind into assets. Every importer class of this assembly is found by itself. Its jobs run side by side, each
/// one again only when something has changed that it read.
/// </summary>
public abstract class Importer
{
    /// <summary>
    /// The folders of the program whose code decides what comes out, such as those of the classes that are stored. What the importer uses
    /// of the packer itself is known.
    /// </summary>
    public virtual IReadOnlyList<string> Code => [];

    /// <summary>One name for each job: as a rule the path of the file that it packs, such as "content/Windows/LoginPanel.xml".</summary>
    public abstract IEnumerable<string> FindJobs(SourceTree sources);

    /// <summary>Packs one job. Throws a <see cref="PackException"/> for what the author must mend.</summary>
    public abstract void Import(PackJob job);

    /// <summary>The topmost element of the file that a job is named after. All of its elements know their lines, for messages.</summary>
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
