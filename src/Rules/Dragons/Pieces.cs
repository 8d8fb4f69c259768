using Kelvarin.Data;
using NetMsg.Equip;

namespace Kelvarin.Rules;

/// <summary>The arithmetic of a piece of equipment.</summary>
public static class Pieces
{
    extension(EquipInfo piece)
    {
        /// <summary>What the piece adds to the dragon that wears it.</summary>
        public UpgradeIncInfo Bonuses => new(piece.Health, piece.Attack, piece.IceDef, piece.FireDef, piece.StormDef, piece.PoisonDef);

        /// <summary>Adds one level with its gains.</summary>
        public void Upgrade(UpgradeIncInfo inc)
        {
            piece.Level++;
            piece.Health += inc.Health;
            piece.Attack += inc.Attack;
            piece.IceDef += inc.IceDef;
            piece.FireDef += inc.FireDef;
            piece.StormDef += inc.StormDef;
            piece.PoisonDef += inc.PoisonDef;
        }
    }
}

/// <summary>A piece of equipment as the server saves it.</summary>
[Stored]
public readonly partial record struct StoredPiece(
    int Id, int CfgId, int Level, int Health, int Attack, int IceDef, int FireDef, int StormDef, int PoisonDef)
{
    public static StoredPiece Of(EquipInfo piece) => new(
        piece.EquipId, piece.CfgId, piece.Level, piece.Health, piece.Attack, piece.IceDef, piece.FireDef, piece.StormDef, piece.PoisonDef);

    public EquipInfo ToMessage() => new(Id, CfgId, Level, Health, Attack, IceDef, FireDef, StormDef, PoisonDef);
}
