using Orrin.Client.Scene;

namespace Orrin.Client.Ui;

/// <summary>A small element that exists many times, such as the name above a head.</summary>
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

    /// <summary>Marks it as open without activating the node. <see cref="Hide"/> is the opposite.</summary>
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

    /// <summary>Marks it as closed without deactivating the node.</summary>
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
