using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>Collects the pages of another player's profile, and reads them once all have arrived.</summary>
public abstract class ThirdRoleData
{
    /// <summary>The index of the row count in <see cref="fullData"/>. The column count and the rows follow it.</summary>
    protected const int Counts = 6;

    private const int HeaderLength = 3;

    private int _pageCount;

    /// <summary>Whether all pages have arrived.</summary>
    public bool bFinish { get; private set; }

    /// <summary>All pages joined, with the header of the first.</summary>
    protected ValueList fullData { get; } = new();

    /// <summary>Adds a page. Pages out of order are ignored, as are those after the last one.</summary>
    /// <param name="refresh">Runs after the last page.</param>
    public void UpdataInfo(ValueList page, Action refresh)
    {
        if (bFinish || page.GetInt32(2) != _pageCount)
            return;
        int first = _pageCount == 0 ? 0 : HeaderLength;
        fullData.Copy(page, first, page.GetCount() - first);
        _pageCount++;
        if (_pageCount != page.GetInt32(1))
            return;
        bFinish = true;
        ToView();
        refresh();
    }

    protected abstract void ToView();
}
