/*
 * Describes the brand voice profiles in both directions: how they are read from the API and how an
 * edit is written back. The query checks the list against the record, while the body builder turns
 * the camel case input into the API's snake case names.
 */
import { idOrNull, listOrNone, textOr } from "@/kernel/api/fallback-fields";
import { number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

/** How captions should sound, for one account or for all. */
export const BrandVoiceProfile = record({
  id: number,
  platform: textOr("instagram"),
  accountId: idOrNull,
  status: text,
  source: text,
  label: optional(text),
  summary: optional(text),
  toneOfVoice: optional(text),
  emojiStyle: optional(text),
  hashtagStyle: optional(text),
  vocabulary: record({ preferred: listOrNone(text), avoid: listOrNone(text) }),
  sampleCaptions: listOrNone(text),
  derivedFromCount: number,
  generatedAt: optional(text),
  activatedAt: optional(text),
  createdByCustomerId: idOrNull,
  editedByCustomerId: idOrNull,
  createdAt: text,
  updatedAt: text,
});
/**
 * Shares its name with the record and is inferred from it, so a field is added or changed in one
 * place.
 */
export type BrandVoiceProfile = Infer<typeof BrandVoiceProfile>;

export const brandVoicePath = (brandId: string) => `brand/${brandId}/social/brand-voice`;

export const brandVoiceQuery = (brandId: string) => listQuery({ path: brandVoicePath(brandId), of: BrandVoiceProfile });

/**
 * Null and absent differ for `accountId`: null is kept in JSON, whereas an undefined field is
 * dropped.
 */
interface BrandVoiceInput {
  accountId?: number | null;
  label?: string;
  summary?: string;
  toneOfVoice?: string;
  emojiStyle?: string;
  hashtagStyle?: string;
  vocabulary?: { preferred: string[]; avoid: string[] };
  sampleCaptions?: string[];
}

/** What isn't given isn't sent. */
export const brandVoiceProfileBody = (input: BrandVoiceInput) => ({
  account_id: input.accountId,
  label: input.label,
  summary: input.summary,
  tone_of_voice: input.toneOfVoice,
  emoji_style: input.emojiStyle,
  hashtag_style: input.hashtagStyle,
  vocabulary: input.vocabulary,
  sample_captions: input.sampleCaptions,
});
