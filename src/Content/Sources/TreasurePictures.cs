namespace Norvel.Backend.Records;

// In treasures.json these records name their picture. The build replaces the name by the id of its icon.

partial class RewardCategory { public string? picture; }

partial class Reward { public string? picture; }

partial class PetItemCategory { public string? picture; }

partial class PetItem { public string? picture; }

/// <summary>Without a picture of its own, a piece shows that of its item.</summary>
partial class Equipment { public string? picture; }

partial class Gift { public string? picture; }
