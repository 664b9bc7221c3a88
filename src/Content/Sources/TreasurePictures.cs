namespace Norvel.Backend.Records;

// How treasures.json names an icon. The build puts the icon's number in its place.

partial class RewardCategory { public string? picture; }

partial class Reward { public string? picture; }

partial class PetItemCategory { public string? picture; }

partial class PetItem { public string? picture; }

/// <summary>Without a picture of its own it shows that of its item.</summary>
partial class Equipment { public string? picture; }

partial class Gift { public string? picture; }
