using Orrin.Client.Scene;

namespace Orrin.Client.Ui;

/// <summary>A small thing that comes in numbers and belongs to no window: a name above a head, a floating figure.</summary>
public abstract class SubItemLogic : UIBase
{
    public bool IsOpened { get; private set; }

    public void Init() => OnInit();

    public void Open(params object?[] args)
    {
        Node.Active = true;
        IsOpened = true;
        OnOpen(args);
    }

    public virtual void Refresh(params object?[] args) => OnRefresh(args);

    /// <summary>Leaves the node as it is, like <see cref="Hide"/>.</summary>
    public void Show()
    {
        IsOpened = true;
        OnShow();
    }

    public void Hide()
    {
        IsOpened = false;
        OnHide();
    }

    /// <summary>Takes the node itself out of the picture without switching it off, which would cost more.</summary>
    public void Close()
    {
        IsOpened = false;
        if (Node.Layer == GameLayer.Layer_UI)
            Node.Layer = GameLayer.Layer_OutUI;
        OnClose();
    }

    protected virtual void OnInit() { }

    protected virtual void OnOpen(params object?[] args) { }

    protected virtual void OnRefresh(params object?[] args) { }

    protected virtual void OnShow() { }

    protected virtual void OnHide() { }

    protected virtual void OnClose() { }
}
