namespace Orrin.Client.Ui;

/// <summary>Fades everything below its node together.</summary>
public sealed class UIAlphaGroup : Component
{
    /// <summary>Animations write it and then call <see cref="ChangeAlpha"/>.</summary>
    public float alpha { get; set; } = 1;

    public void SetAlpha(float tempA) => Node.GetOrAddComponent<OpacityGroup>().Opacity = tempA;

    public void ChangeAlpha() => SetAlpha(alpha);
}
