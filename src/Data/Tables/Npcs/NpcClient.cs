namespace Orrin.Data.Tables;

/// <summary>An NPC, by the id that the server gives as its "Config".</summary>
public class NpcClientTpl : ITemplate<string>
{
    [Derived] public bool bImmediatelyCreate { get; set; }
    [Derived] public bool bAttackDontRotation { get; set; }

    /// <summary>Its name has the same key.</summary>
    [KeyOf(typeof(NameStringData))] public string ID { get; set; } = "";

    /// <summary>What it does, as the name of a behaviour: "BattleNpc", "FunctionNpc", "SafeAreaNpc" …</summary>
    public string Script { get; set; } = "";

    /// <summary>The path of its model, unless it is dressed like a player.</summary>
    public string Resource { get; set; } = "";

    /// <summary>What kind it is: 1 monster, 2 elite, 3 boss, 6 patrol, 200 function NPC, 203 to be gathered …</summary>
    public int NpcType { get; set; }
    public int Level { get; set; }

    /// <summary>The radius of the safe area around it.</summary>
    public int SpringRange { get; set; }
    public int AITemplate { get; set; }

    /// <summary>The radius for collisions.</summary>
    public int CollideRadius { get; set; }
    public int Radius { get; set; }
    [KeyOf(typeof(EffectsData))] public string BornEffect { get; set; } = "";
    public int ImmediatelyCreate { get; set; }

    /// <summary>The button that the main window has while the role is near. It may begin with a scene's id and ",".</summary>
    public string ButtonName { get; set; } = "";
    [KeyOf(typeof(BossClientData))] public string ResetBossNpc { get; set; } = "";

    /// <summary>The distance up to which the button is shown, except for some statues.</summary>
    public int CallBtnDis { get; set; }

    /// <summary>Any but 0 shows the area that it watches.</summary>
    public int WarningAreaAngle { get; set; }
    public int AttackDontRotation { get; set; }
    public int FrontierScore { get; set; }
    public string FightPower { get; set; } = "";
    public string Picture { get; set; } = "";

    /// <summary>The nation that may gather it in a battle; 0 for all. NPCs that look like players may show it as their own.</summary>
    public int Nation { get; set; }

    /// <summary>These two are for NPCs that look like players.</summary>
    public int VIP { get; set; }
    public int Sex { get; set; }

    public string GetKey() => ID;

    /// <summary>The same NPC with another model.</summary>
    public NpcClientTpl With(string resource)
    {
        var copy = (NpcClientTpl)MemberwiseClone();
        copy.Resource = resource;
        return copy;
    }

    public void Init()
    {
        bImmediatelyCreate = ImmediatelyCreate == 1;
        bAttackDontRotation = AttackDontRotation == 1;
    }
}

/// <summary>NPCs that fight or walk around, and some things, such as chests.</summary>
[Asset("NpcClient")]
public class NpcClientData : TemplateDict<string, NpcClientTpl>;

/// <summary>NPCs with a function for players.</summary>
[Asset("NpcFuncClient")]
public class NpcFuncClientData : TemplateDict<string, NpcClientTpl>;

[Asset("NpcTrapClient")]
public class NpcTrapClientData : TemplateDict<string, NpcClientTpl>;
