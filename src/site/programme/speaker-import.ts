import { apiClient } from "@/kernel/api/api-client";
import { dictionary, list, parse, record, text, type Infer } from "@/kernel/api/record";
import { toWebAddress } from "@/kit/values/web-address";

const ImportedSpeaker = record({
  speakerName: text,
  speakerBio: text,
  headline: text,
  company: text,
  photoUrl: text,
  links: dictionary(text),
  topics: list(text),
});
export type ImportedSpeaker = Infer<typeof ImportedSpeaker>;

/** What the server finds of a speaker in a page or a text, or what it says where it finds nothing. */
export async function importSpeaker(eventId: string, source: string): Promise<ImportedSpeaker | string | undefined> {
  const url = toWebAddress(source);
  const body = (
    await apiClient.post<{ data?: object; message?: string }>(
      `event/${eventId}/speaker-import`,
      url ? { url } : { text: source },
    )
  ).data;
  return body.data ? parse(ImportedSpeaker, body.data) : (body.message ?? undefined);
}

/** Only what was found, apart from the links: the rest stays as it was typed. */
export function speakerValues(found: ImportedSpeaker) {
  const { speakerName, speakerBio, headline, company, photoUrl, topics } = found;
  const texts = {
    speakerName,
    speakerBio,
    speakerHeadline: headline,
    speakerCompany: company,
    speakerPhotoUrl: photoUrl,
  };
  return {
    ...Object.fromEntries(Object.entries(texts).filter(([, value]) => value)),
    ...(topics.length > 0 && { tags: topics }),
  };
}
