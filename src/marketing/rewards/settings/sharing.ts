import type { RewardShareSettings } from "./reward-settings";

export interface Sharing {
  message: string;
  /** Null for every app. */
  channels: string[] | null;
  cards: { aiEnabled: boolean; ownStyle: string; aiCap: number | null } | null;
}

export function sharingOf({ shareMessage, shareChannelsChosen, shareCards }: RewardShareSettings): Sharing {
  const cards = shareCards && {
    aiEnabled: shareCards.aiEnabled,
    ownStyle: shareCards.ownStyle,
    aiCap: shareCards.aiCap,
  };
  return { message: shareMessage, channels: shareChannelsChosen, cards };
}

/** Only what has changed. */
export function sharingToAttributes({ message, channels, cards }: Sharing, saved: Sharing) {
  return {
    ...(message.trim() !== saved.message.trim() && { referralShareMessage: message.trim() }),
    ...(channels?.join() !== saved.channels?.join() && { shareChannels: channels }),
    ...(cards && cards.aiEnabled !== saved.cards?.aiEnabled && { shareCardsAiEnabled: cards.aiEnabled }),
    ...(cards && cards.ownStyle !== saved.cards?.ownStyle && { shareCardsStyle: cards.ownStyle }),
    ...(cards && cards.aiCap !== saved.cards?.aiCap && { shareCardsAiCap: cards.aiCap }),
  };
}
