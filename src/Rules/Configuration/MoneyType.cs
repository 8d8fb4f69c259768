/*
 * Names the currencies, for which MoneyCfg looks up the icons.
 */
namespace Kelvarin.Rules;

public enum MoneyType { Gold, Diamond, DuelCoin }
