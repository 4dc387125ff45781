namespace Orrin.Client.Ui;

/// <summary>A simple row that can be clicked. Let its button call <see cref="OnClick"/>.</summary>
public class CustomItemBase : Component
{
    public delegate void CallFunction(CustomItemBase item);

    private CallFunction? _clicked;

    public bool isSelected { get; private set; }

    public virtual void SetInfo(object? value) { }

    public virtual void Selected(bool value) => isSelected = value;

    public virtual void OnItemClick() { }

    public void OnClick()
    {
        _clicked?.Invoke(this);
        OnItemClick();
    }

    public void SetClickCallBack(CallFunction? fun) => _clicked = fun;
}
