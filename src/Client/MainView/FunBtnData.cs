namespace Orrin.Client.MainView;

/// <summary>A button that shows a remaining time. Not used.</summary>
public sealed class FunBtnData
{
    public PlayerMainPanel.FunBtnDefine type;

    /// <summary>The name of its timer.</summary>
    public string strTimer = "";
    public Button? btn;
    public Text? text;
}

public partial class PlayerMainPanel
{
    public readonly OrderedDictionary<FunBtnDefine, FunBtnData> mDicFunBtnData = [];

    public enum FunBtnDefine
    {
        Selection = 1,
    }
}
