using Orrin.Engine;
using Orrin.Engine.Windows;

namespace Orrin.Client.Ui;

/// <summary>Texts, buttons, pictures and sliders, found by name or path. What the layout lacks is logged and left out.</summary>
public abstract partial class UIBase
{
    public enum ButtonAniType
    {
        none = 0,
        shake = 1,
    }

    /// <summary>Gives back the pictures that were loaded into the window's images.</summary>
    public void DestoryImageMaterial() => Unbuilt.Here();

    [LiveResult]
    public Button? GetButton(string name) => Unbuilt.Here(Node.FindBelow(name)?.GetComponent<Button>());

    [LiveResult]
    public Text? GetText(string name) => Unbuilt.Here(Node.FindBelow(name)?.GetComponent<Text>());

    /// <summary>Has a button run an action, click and shrink.</summary>
    /// <param name="isClear">Takes what was bound before away.</param>
    /// <param name="coolTime">For so many seconds it can't be pressed again.</param>
    public void BindButton(
        Button? btn_component, Action action, ButtonAniType type = ButtonAniType.shake, bool isClear = true, float coolTime = 0, int soundIndex = 118)
    {
        Unbuilt.Here();
        if (btn_component == null)
            return;
        if (isClear)
            btn_component.Clicked.Clear();
        btn_component.Clicked.Add(_ => action());
    }

    public void BindButton(
        string name, Action action, ButtonAniType aniType = ButtonAniType.shake, bool isPath = false, bool isClear = false, int soundIndex = 118) =>
        BindButton(GetButton(name), action, aniType, isClear, 0, soundIndex);

    public void BindToggle(Toggle? component, Action<bool> action, bool isClear = true) => Unbuilt.Here();

    public void BindToggle(string name, Action<bool> action) => Unbuilt.Here();

    /// <param name="translate">The text is the key of one.</param>
    public void BindText(Text? txt_component, string? text, bool translate = true)
    {
        if (txt_component != null)
            txt_component.Content = translate ? TextManager.GetUIString(text) ?? "" : text ?? "";
    }

    public void BindText(string name, string? text, bool isPath = false) => BindText(GetText(name), text);

    /// <summary>Fills {0}, {1} … of a text.</summary>
    public void BindTextFormat(Text? txt_component, string text, params object?[] vars) => Unbuilt.Here();

    /// <summary>Loads a picture into an image; the window gives it back when it closes.</summary>
    public void BindImage(Image? component, string assetPath, Action<object?>? _onLoad = null) => Unbuilt.Here();
}
