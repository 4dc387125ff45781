namespace Orrin.Client.Ui;

/// <summary>Arrows beside a list that say to which sides there is more of it.</summary>
public static class ScrollHints
{
    public static void Show(ScrollView list, Node left, Node right)
    {
        float hidden = list.Content!.Area!.Width - list.Node.Area!.Width, moved = -list.Content!.Area!.AnchoredPosition.X;
        left.Active = moved > 1;
        right.Active = hidden - moved > 1;
    }
}
