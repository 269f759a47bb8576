/*
 * Reads the reward settings of a prize scope from the server and gives them a fixed shape. Two
 * records are laid over the same `settings` path, one with the sharing options and one with a
 * brand's budget and email look, so the query that a caller picks decides which fields it gets.
 * Email branding arrives as loose data and passes through `readEmailLook`, which returns either a
 * complete look or null. The built-in colours fill the gaps of a partial look.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { amount, field, flag, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { rewardsPath, type PrizeScope } from "../prize-scope";

/**
 * The type of a look is derived from this object, so a key added here must also be returned by
 * `readEmailLook`.
 */
export const BUILT_IN_LOOK = {
  logoUrl: "",
  accentColour: "#4338ca",
  backgroundColour: "#ffffff",
  textColour: "#1f2430",
  signOffName: "",
};
export type RewardsEmailLook = typeof BUILT_IN_LOOK;

/** Colours of background and text alone don't make a look. */
export function readEmailLook(value: unknown): RewardsEmailLook | null {
  const sent = readRecord(value);
  // The camelCase name wins over the snake_case one. `??` moves on only for null or undefined, so
  // an empty `logoUrl` hides a filled `logo_url`.
  const read = (name: string, wireName: string) => readText(sent[name] ?? sent[wireName]) ?? undefined;
  const logoUrl = read("logoUrl", "logo_url");
  const accentColour = read("accentColour", "accent_colour");
  const signOffName = read("signOffName", "sign_off_name");
  // Empty strings count as absent here. A lone `sign_off_name` is enough to get past this line,
  // and the look then carries the three built-in colours.
  if (!logoUrl && !accentColour && !signOffName) return null;
  // Colours use `||`, so an empty string falls back to the built-in colour too. The logo and the
  // sign-off name have no such fallback and may stay empty.
  return {
    logoUrl: logoUrl ?? "",
    accentColour: accentColour || BUILT_IN_LOOK.accentColour,
    backgroundColour: read("backgroundColour", "background_colour") || BUILT_IN_LOOK.backgroundColour,
    textColour: read("textColour", "text_colour") || BUILT_IN_LOOK.textColour,
    signOffName: signOffName ?? "",
  };
}

const EmailVoice = record({ tone: text, greeting: text, signOff: text });
export const BUILT_IN_VOICE: Infer<typeof EmailVoice> = { tone: "friendly", greeting: "", signOff: "" };

/**
 * The two voices are optional independently of each other, so a reader has to handle either one
 * missing.
 */
const EmailVoices = record({ own: optional(EmailVoice), inForce: optional(EmailVoice) });
export type EmailVoices = Infer<typeof EmailVoices>;

const availableStyles = list(record({ key: text }));

const RewardShareSettings = record({
  countIndirectForPrizes: flag,
  packsEnabled: flag,
  shareMessage: text,
  /** The channels in force. */
  shareChannels: list(text),
  /** The organiser's own list; null for every app. */
  shareChannelsChosen: optional(list(text)),
  availableShareChannels: list(record({ key: text, mobileOnly: flag })),
  shareCards: optional(
    record({
      aiEnabled: flag,
      aiCap: optional(number),
      style: text,
      ownStyle: text,
      availableStyles,
      defaultCap: number,
      warnings: list(text),
      drawnThisEvent: number,
    }),
  ),
  emailVoice: EmailVoices,
});
export type RewardShareSettings = Infer<typeof RewardShareSettings>;

const BrandShareCardSettings = record({
  monthlyBudgetMinor: amount,
  monthlyBudgetSet: flag,
  defaultBudgetMinor: optional(number),
  currency: textOr("USD"),
  spentThisMonthMinor: amount,
  defaultStyle: text,
  defaultStyleSet: optional(flag),
  availableStyles,
});
export type BrandShareCardSettings = Infer<typeof BrandShareCardSettings>;

const BrandRewardSettings = record({
  shareCards: optional(BrandShareCardSettings),
  emailBranding: field(readEmailLook),
  emailVoice: EmailVoices,
});

export const shareSettingsQuery = (scope: PrizeScope) =>
  recordQuery({ path: rewardsPath(scope, "settings"), of: RewardShareSettings });
export const brandSettingsQuery = (scope: PrizeScope) =>
  recordQuery({ path: rewardsPath(scope, "settings"), of: BrandRewardSettings });
