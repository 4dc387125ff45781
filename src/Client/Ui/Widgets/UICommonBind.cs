namespace Orrin.Client.Ui;

/// <summary>Finds the parts of a row by their names in the layout.</summary>
public sealed class UICommonBind : Component
{
    [LiveResult]
    public Node? GetGameObject(string name) => Node.FindChild(name);

    [LiveResult]
    public T? GetCom<T>(string name) where T : Component => Node.FindChild(name)?.GetComponent<T>();
}
