namespace Orrin.Client.Ui;

/// <summary>A part of a window that opens and closes inside it, such as the page of a tab or a row from a pool.</summary>
public abstract class SubPanelLogic : UIBase
{
    public bool IsOpened { get; private set; }

    protected override bool CanPaint => IsOpened;

    public virtual void Init() => OnInit();

    public virtual void Open(params object?[] args)
    {
        Node.Active = true;
        OnOpen(args);
        IsOpened = true;
    }

    public virtual void Refresh(params object?[] args) => OnRefresh(args);

    public virtual void Hide()
    {
        IsOpened = false;
        Node.Active = false;
        OnHide();
    }

    public virtual void Show()
    {
        IsOpened = true;
        Node.Active = true;
        OnShow();
    }

    public virtual void Close()
    {
        IsOpened = false;
        Node.Active = false;
        OnClose();
        ReleaseRows();
    }

    protected virtual void OnInit() { }

    protected virtual void OnOpen(params object?[] args) { }

    protected virtual void OnRefresh(params object?[] args) { }

    protected virtual void OnHide() { }

    protected virtual void OnShow() { }

    protected virtual void OnClose() { }
}
