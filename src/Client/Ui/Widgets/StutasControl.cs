namespace Orrin.Client.Ui;

/// <summary>Keeps its node hidden, whoever shows it.</summary>
public sealed class StutasControl : Component
{
    protected override void OnEnabled() => Node.Active = false;
}
