import { linkClient } from "@/kernel/api/api-client";
import { flag, moment, readSaved, record, text, type Infer } from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";
import { linkPath, tokenLinkQuery, type TokenLinkView } from "@/portals/token-link";

const PassPhotoPage = record({ firstName: text, eventName: text, hasPhoto: flag, expiresAt: moment });
export type PassPhotoPage = Infer<typeof PassPhotoPage>;

/** "good" or "low". */
const PassPhoto = record({ photoQuality: text });

/** A closed link names nobody, and only one that has run out differs from one that never was. */
const asSeen = (link: TokenLinkView<PassPhotoPage>): TokenLinkView<PassPhotoPage> => {
  if (link.state === "active") return link;
  return link.state === "expired" ? { ...link, organiser: null } : { state: "not_found" };
};

/** The link by which somebody adds the photo for their own pass. */
export const passesApi = {
  view: (token: string) => ({ ...tokenLinkQuery({ kind: "pass-photo", token, of: PassPhotoPage }), select: asSeen }),
  async upload(token: string, photo: File, attempt?: Attempt) {
    const form = new FormData();
    form.append("file", photo);
    const answer = await linkClient.post(`${linkPath("pass-photo", token)}/photo`, form, attempt);
    return readSaved(PassPhoto, answer, { photoQuality: "good" });
  },
};
