using NetMsg.CrazyShopping;

namespace Kelvarin.Rules;

/// <summary>What a postal address may contain.</summary>
public static class AddressRules
{
    public const int NameLimit = 20, PhoneLimit = 20, AddressLimit = 60, DoorLimit = 20;

    /// <summary>Returns the address without invisible characters; null if a field is then empty or too long.</summary>
    public static AddressInfo? Clean(AddressInfo address)
    {
        var clean = new AddressInfo(VisibleText.Of(address.Name), VisibleText.Of(address.Phone), VisibleText.Of(address.Address),
            VisibleText.Of(address.Door));
        bool isValid = Fits(clean.Name, NameLimit) && Fits(clean.Phone, PhoneLimit) && Fits(clean.Address, AddressLimit)
            && Fits(clean.Door, DoorLimit);
        return isValid ? clean : null;
    }

    static bool Fits(string text, int limit) => text.Length > 0 && text.Length <= limit;
}
