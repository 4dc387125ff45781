using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;

/// <summary>
/// Connects buttons, toggles, texts and sliders with code. They are given directly or by name. If the layout has none with this name, this
/// is logged and the rest works. Tabs are in UIBase.Tabs.cs, images in UIBase.Pictures.cs.
/// </summary>
public abstract partial class UIBase
{
    /// <summary>The animation of a button that is pressed.</summary>
    public enum ButtonAniType
    {
        none = 0,
        shake = 1,
    }

    public readonly record struct ButtonGroup(Button? button, Text? text);

    private const int ClickSound = 118;
    private const double HalfShakeSeconds = 0.1;

    [LiveResult]
    public Button? GetButton([NodeName(typeof(Button))] string name) => FindComponent<Button>(name);

    [LiveResult]
    public Text? GetText([NodeName(typeof(Text))] string name) => FindComponent<Text>(name);

    /// <summary>A button together with its label.</summary>
    public ButtonGroup GetButtonGroup([NodeName(typeof(Button))] string btnname, [NodeName(typeof(Text))] string textname) =>
        new(GetButton(btnname), GetText(textname));

    /// <summary>Runs an action when a button is pressed, with a sound and an animation.</summary>
    /// <param name="isClear">Whether to remove the actions that were bound before.</param>
    /// <param name="coolTime">The seconds for which the button can't be pressed again.</param>
    /// <param name="soundIndex">The id of the sound.</param>
    /// <param name="subject">For rows that are used again: what the row currently shows. When this changes, the cooldown ends.</param>
    public void BindButton(
        Button? btn_component,
        Action action,
        ButtonAniType type = ButtonAniType.shake,
        bool isClear = true,
        float coolTime = 0,
        int soundIndex = ClickSound,
        object? subject = null)
    {
        if (btn_component == null)
            return;
        if (isClear)
            btn_component.Clicked.Clear();
        if (subject != null)
            ButtonCoolTimerManager.EndForOtherSubject(btn_component, subject);
        btn_component.Clicked.Add(_ => action());
        btn_component.Clicked.Add(_ => SoundControl.PlayUIAudio(soundIndex));
        if (type == ButtonAniType.shake)
        {
            // The row may have been given back to its pool during the animation.
            btn_component.Node.LocalScale = Vector3.One;
            btn_component.Clicked.Add(Shake);
        }
        if (coolTime > 0)
            btn_component.Clicked.Add(_ => ButtonCoolTimerManager.Click(btn_component, coolTime, subject));
    }

    /// <summary>Finds the button by its name or path. Actions that were bound before stay by default.</summary>
    public void BindButton(
        [NodeName(typeof(Button))] string name,
        Action action,
        ButtonAniType aniType = ButtonAniType.shake,
        bool isPath = false,
        bool isClear = false,
        int soundIndex = ClickSound,
        float coolTime = 0) => BindButton(FindFirstComponent<Button>(name, isPath), action, aniType, isClear, coolTime, soundIndex);

    /// <summary>Lets a key press a button. A disabled button ignores the key, and usually a covered one too.</summary>
    public static void BindKey(GameKey key, Button button) => button.Node.GetOrAddComponent<ButtonKey>().Key = key;

    /// <summary>
    /// Lets Enter in a text field press the window's button for Enter. Fields that already handle Enter stay as they are, so call this
    /// after OnInit.
    /// </summary>
    private protected void BindInputFields()
    {
        var fields = new List<InputField>();
        Node.GetComponentsBelow(fields, includeInactive: true);
        foreach (var field in fields.Where(static field => field.Submitted.Count == 0))
            field.Submitted.Add(_ => field.Node.GetComponentAbove<PanelLogic>()?.TryClickEnter());
    }

    /// <summary>Calls an action with the new state when a toggle changes.</summary>
    public void BindToggle(Toggle? component, Action<bool> action, bool isClear = true)
    {
        if (component == null)
            return;
        if (isClear)
            component.Changed.Clear();
        component.Changed.Add(action);
    }

    /// <summary>Finds the toggle by its name. Actions that were bound before stay.</summary>
    public void BindToggle([NodeName(typeof(Toggle))] string name, Action<bool> action) =>
        BindToggle(FindComponent<Toggle>(name), action, isClear: false);

    /// <param name="translate">Whether the text is a key that has to be looked up.</param>
    public void BindText(Text? txt_component, string? text, bool translate = true)
    {
        if (txt_component != null)
            txt_component.Content = (translate ? TextManager.GetUIString(text) : text) ?? "";
    }

    public void BindText([NodeName(typeof(Text))] string name, string? text, bool isPath = false) =>
        BindText(FindFirstComponent<Text>(name, isPath), text);

    /// <summary>Looks up the text of a key and fills in {0}, {1} and so on.</summary>
    public void BindTextFormat(Text? txt_component, string text, params object?[] vars)
    {
        if (txt_component != null)
            txt_component.Content = UtilTools.FormatWith(TextManager.GetUIString(text), vars);
    }

    public void BindSlider(Slider? component, float val)
    {
        if (component != null)
            component.Value = val;
    }

    public void BindSlider([NodeName(typeof(Slider))] string name, float val) => BindSlider(FindComponent<Slider>(name), val);

    /// <summary>Calls an action with the new value when a slider changes.</summary>
    public void BindSlider(Slider? slider, Action<float> action)
    {
        if (slider == null)
            LogSystem.LogError("cannot bind null slider in window ", Node.Name);
        else
            slider.Changed.Add(action);
    }

    public void BindSlider([NodeName(typeof(Slider))] string name, Action<float> action) =>
        FindComponent<Slider>(name)?.Changed.Add(action);

    /// <summary>Moves a slider to a value with an animation.</summary>
    /// <param name="times">How many times the slider fills up before that, for example once for each level gained.</param>
    public void BindSliderAni(Slider? slider, float final, float time = 0.5f, int times = 0)
    {
        if (slider == null)
            return;
        Tween.Stop(slider);
        if (times < 1)
        {
            slider.TweenValue(final, time);
            return;
        }

        double step = time / times;
        var sequence = new Sequence(slider);
        for (int i = 0; i < times; i++)
            sequence.Then(slider.TweenValue(1, step)).Then(() => slider.Value = 0);
        sequence.Then(slider.TweenValue(final, step));
    }

    public static void BindActive(Node? go, bool active)
    {
        if (go != null)
            go.Active = active;
    }

    public static void BindActive(Component? componet, bool active)
    {
        if (componet != null)
            componet.Node.Active = active;
    }

    /// <summary>Shows a short message, by the key of its text.</summary>
    protected static void ShowTipText(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);

    /// <summary>Tells the player why their action has failed, by the key of the text.</summary>
    protected static void ShowFailureText(string key) => SystemText.ShowMsgTips(TextManager.GetUIString(key), PromptType.Style.FAILED);

    private static void Shake(Node button) => button.TweenScale(1.1f, HalfShakeSeconds).OnEnd(() => button.TweenScale(1, HalfShakeSeconds));

    /// <summary>Finds a node by its path or name, and returns its component. For a name, the direct children are searched first.</summary>
    [LiveResult]
    private T? FindComponent<T>(string name) where T : Component => ComponentOf<T>(Node.FindChild(name), name);

    /// <summary>Finds a node by its path or name, and returns its component. For a name, one branch is searched after the other.</summary>
    [LiveResult]
    private T? FindFirstComponent<T>(string name, bool isPath) where T : Component =>
        ComponentOf<T>(isPath || name.Contains('/') ? Node.FindChild(name) : Node.FindRecursively(name), name);

    [LiveResult]
    private T? ComponentOf<T>(Node? node, string name) where T : Component
    {
        if (node == null)
        {
            Faults.Report($"cannot find child {name} in window {Node.Name}");
            return null;
        }

        if (node.GetComponent<T>() is { } component)
            return component;
        Faults.Report($"cannot find {typeof(T).Name} component for child {name} in window {Node.Name}");
        return null;
    }
}
