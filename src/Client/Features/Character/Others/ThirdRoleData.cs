using Orrin.Framework.Values;

namespace Orrin.Client.Features.Character;

/// <summary>Collects what the server tells of another player, page by page, and reads it once all pages are there.</summary>
public abstract class ThirdRoleData
{
    /// <summary>Where the count of rows stands in every answer; the count of their columns follows, and then the rows.</summary>
    protected const int Counts = 6;

    private const int Header = 3;

    private int _pages;

    /// <summary>Whether all is there.</summary>
    public bool bFinish { get; private set; }

    /// <summary>All pages in one, behind the header of the first.</summary>
    protected ValueList fullData { get; } = new();

    /// <summary>Takes a page. One that is out of order is left out, and so is all that comes after the end.</summary>
    /// <param name="refresh">Runs when all is there.</param>
    public void UpdataInfo(ValueList page, Action refresh)
    {
        if (bFinish || page.GetInt32(2) != _pages)
            return;
        int first = _pages == 0 ? 0 : Header;
        fullData.Copy(page, first, page.GetCount() - first);
        _pages++;
        if (_pages != page.GetInt32(1))
            return;
        bFinish = true;
        ToView();
        refresh();
    }

    protected abstract void ToView();
}
