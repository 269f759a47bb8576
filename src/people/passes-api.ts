import { linkClient } from "@/kernel/api/api-client";
import { flag, moment, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";
import { linkPath, tokenLinkQuery } from "@/portals/token-link";

const PassPhotoPage = record({ firstName: text, eventName: text, hasPhoto: flag, expiresAt: moment });
export type PassPhotoPage = Infer<typeof PassPhotoPage>;

/** "good" or "low". */
const PassPhoto = record({ photoQuality: text });

/** The link by which somebody adds the photo for their own pass. */
export const passesApi = {
  view: (token: string) => tokenLinkQuery({ kind: "pass-photo", token, of: PassPhotoPage }),
  async upload(token: string, photo: File, attempt?: Attempt) {
    const form = new FormData();
    form.append("file", photo);
    return readAnswer(PassPhoto, await linkClient.post(`${linkPath("pass-photo", token)}/photo`, form, attempt));
  },
};
