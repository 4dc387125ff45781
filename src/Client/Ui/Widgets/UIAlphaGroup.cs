namespace Orrin.Client.Ui;

/// <summary>Sets the opacity of everything below its node.</summary>
public sealed class UIAlphaGroup : Component
{
    /// <summary>The opacity that <see cref="ChangeAlpha"/> applies.</summary>
    public float alpha { get; set; } = 1;

    public void SetAlpha(float tempA) => Node.GetOrAddComponent<OpacityGroup>().Opacity = tempA;

    public void ChangeAlpha() => SetAlpha(alpha);
}
