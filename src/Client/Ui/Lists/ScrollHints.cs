namespace Orrin.Client.Ui;

/// <summary>Arrows at a list that show in which directions it goes on.</summary>
public static class ScrollHints
{
    public static void Show(ScrollView list, Node left, Node right)
    {
        float hidden = list.Content!.Area!.Width - list.Node.Area!.Width, moved = -list.Content!.Area!.AnchoredPosition.X;
        left.Active = moved > 1;
        right.Active = hidden - moved > 1;
    }
}
