using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Ui;


/// <summary>
/// Buttons, toggles, texts and sliders, given by themselves or by name. What the layout lacks is logged and left out. Tabs are in
/// UIBase.Tabs.cs, pictures in UIBase.Pictures.cs.
/// </summary>
public abstract partial class UIBase
{
    /// <summary>How a button shows that it was pressed.</summary>
    public enum ButtonAniType
    {
        none = 0,
        shake = 1,
    }

    public readonly record struct ButtonGroup(Button? button, Text? text);

    private const int ClickSound = 118;
    private const double HalfShake = 0.1;

    [LiveResult]
    public Button? GetButton([NodeName(typeof(Button))] string name) => Seek<Button>(name);

    [LiveResult]
    public Text? GetText([NodeName(typeof(Text))] string name) => Seek<Text>(name);

    /// <summary>A button whose label changes.</summary>
    public ButtonGroup GetButtonGroup([NodeName(typeof(Button))] string btnname, [NodeName(typeof(Text))] string textname) =>
        new(GetButton(btnname), GetText(textname));

    /// <summary>Has a button run an action, click and shake.</summary>
    /// <param name="isClear">Takes what was bound before away.</param>
    /// <param name="coolTime">For so many seconds it can't be pressed again.</param>
    /// <param name="soundIndex">119, 120 and 143 are the others in use.</param>
    /// <param name="about">In a list whose rows change: whom the row shows. The cool-down doesn't stay for the next one.</param>
    public void BindButton(
        Button? btn_component,
        Action action,
        ButtonAniType type = ButtonAniType.shake,
        bool isClear = true,
        float coolTime = 0,
        int soundIndex = ClickSound,
        object? about = null)
    {
        if (btn_component == null)
            return;
        if (isClear)
            btn_component.Clicked.Clear();
        if (about != null)
            ButtonCoolTimerManager.Turn(btn_component, about);
        btn_component.Clicked.Add(_ => action());
        btn_component.Clicked.Add(_ => SoundControl.PlayUIAudio(soundIndex));
        if (type == ButtonAniType.shake)
        {
            // A row may have gone back to its pool in the middle of it.
            btn_component.Node.LocalScale = Vector3.One;
            btn_component.Clicked.Add(Shake);
        }
        if (coolTime > 0)
            btn_component.Clicked.Add(_ => ButtonCoolTimerManager.Click(btn_component, coolTime, about));
    }

    /// <summary>The same by name, or by path. What was bound before stays, unless told otherwise.</summary>
    public void BindButton(
        [NodeName(typeof(Button))] string name,
        Action action,
        ButtonAniType aniType = ButtonAniType.shake,
        bool isPath = false,
        bool isClear = false,
        int soundIndex = ClickSound,
        float coolTime = 0) => BindButton(SeekFirst<Button>(name, isPath), action, aniType, isClear, coolTime, soundIndex);

    /// <summary>Lets a key press a button, whenever the player could press it too.</summary>
    public static void BindKey(GameKey key, Button button) => button.Node.GetOrAddComponent<ButtonKey>().Key = key;

    /// <summary>
    /// Enter in a field presses what Enter presses in its window, unless the field has work of its own by now: to be called after OnInit.
    /// </summary>
    private protected void BindFields()
    {
        var fields = new List<InputField>();
        Node.GetComponentsBelow(fields, includeInactive: true);
        foreach (var field in fields.Where(static field => field.Submitted.Count == 0))
            field.Submitted.Add(_ => field.Node.GetComponentAbove<PanelLogic>()?.TryClickEnter());
    }

    /// <summary>Has an action hear whether a toggle is on.</summary>
    public void BindToggle(Toggle? component, Action<bool> action, bool isClear = true)
    {
        if (component == null)
            return;
        if (isClear)
            component.Changed.Clear();
        component.Changed.Add(action);
    }

    /// <summary>The same by name; what was bound before stays.</summary>
    public void BindToggle([NodeName(typeof(Toggle))] string name, Action<bool> action) =>
        BindToggle(Seek<Toggle>(name), action, isClear: false);

    /// <param name="translate">The text is the key of one.</param>
    public void BindText(Text? txt_component, string? text, bool translate = true)
    {
        if (txt_component != null)
            txt_component.Content = (translate ? TextManager.GetUIString(text) : text) ?? "";
    }

    public void BindText([NodeName(typeof(Text))] string name, string? text, bool isPath = false) =>
        BindText(SeekFirst<Text>(name, isPath), text);

    /// <summary>Shows the text of a key with {0}, {1} … filled in.</summary>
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

    public void BindSlider([NodeName(typeof(Slider))] string name, float val) => BindSlider(Seek<Slider>(name), val);

    /// <summary>Has an action hear the slider's new values.</summary>
    public void BindSlider(Slider? slider, Action<float> action)
    {
        if (slider == null)
            LogSystem.LogError("cannot bind null slider in window ", Node.Name);
        else
            slider.Changed.Add(action);
    }

    public void BindSlider([NodeName(typeof(Slider))] string name, Action<float> action) => Seek<Slider>(name)?.Changed.Add(action);

    /// <summary>Moves a slider to a value.</summary>
    /// <param name="times">So often it fills up before: levels gained at once.</param>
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

    /// <summary>Tells the player something in passing; the text is the key of one.</summary>
    protected static void Tell(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), true);

    /// <summary>The same for what he tried in vain.</summary>
    protected static void TellFailure(string key) => SystemText.ShowMsgTips(TextManager.GetUIString(key), PromptType.Style.FAILED);

    private static void Shake(Node button) => button.TweenScale(1.1f, HalfShake).OnEnd(() => button.TweenScale(1, HalfShake));

    /// <summary>The nearest node of a name or path, and its component.</summary>
    [LiveResult]
    private T? Seek<T>(string name) where T : Component => ComponentOf<T>(Node.FindChild(name), name);

    /// <summary>The first node of a name, branch by branch, and its component.</summary>
    [LiveResult]
    private T? SeekFirst<T>(string name, bool isPath) where T : Component =>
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
