/*
 * Narrows the reward settings to what an organiser edits about sharing, and turns the edited
 * values into the attribute names used for saving.
 */
import type { RewardShareSettings } from "./reward-settings";

export interface Sharing {
  message: string;
  /** Null for every app. */
  channels: string[] | null;
  cards: { aiEnabled: boolean; ownStyle: string; aiCap: number | null } | null;
}

export function sharingOf({ shareMessage, shareChannelsChosen, shareCards }: RewardShareSettings): Sharing {
  // Null `shareCards` passes through `&&` as null, which `Sharing` allows.
  const cards = shareCards && {
    aiEnabled: shareCards.aiEnabled,
    ownStyle: shareCards.ownStyle,
    aiCap: shareCards.aiCap,
  };
  return { message: shareMessage, channels: shareChannelsChosen, cards };
}

/**
 * With null `cards` the spread adds nothing, so the three card attributes are left out instead of
 * being sent as null. Null `channels` is kept as a value.
 */
export const sharingToAttributes = ({ message, channels, cards }: Sharing) => ({
  referralShareMessage: message.trim(),
  shareChannels: channels,
  ...(cards && {
    shareCardsAiEnabled: cards.aiEnabled,
    shareCardsStyle: cards.ownStyle,
    shareCardsAiCap: cards.aiCap,
  }),
});
