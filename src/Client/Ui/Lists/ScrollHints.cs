namespace Orrin.Client.Ui;

/// <summary>Arrows at a list that show in which directions it goes on.</summary>
public static class ScrollHints
{
    public static void Show(ScrollView list, Node left, Node right)
    {
        float hiddenWidth = list.Content!.Area!.Width - list.Node.Area!.Width, scrolledWidth = -list.Content!.Area!.AnchoredPosition.X;
        left.Active = scrolledWidth > 1;
        right.Active = hiddenWidth - scrolledWidth > 1;
    }
}
