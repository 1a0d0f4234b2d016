"""What mines bring, and what the rarer resources are worth: by this costs, gifts and loot stay in step."""
GAS, ANTIMATTER = 6, 24                                              # a unit of each, in Crystal


def income(level):
    """Of one mine of Crystal or Electricity, in an hour."""
    return 240 * level + 6 * (level - 1) * (level - 2)
