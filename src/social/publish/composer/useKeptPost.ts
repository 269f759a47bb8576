import { useState } from "react";
import { forgetDraft, readDraft, writeDraft } from "@/kernel/session/drafts";
import { useAppSelector } from "@/kernel/store/store";
import type { PostAction } from "../social-post";
import type { ComposerValues } from "./composer-values";

/** A post as it was sent. */
export interface SentPost {
  values: ComposerValues;
  /** What the user had changed. */
  before: ComposerValues;
  action: PostAction;
  /** The key of a try whose outcome nobody knows: the same post goes out again under it, and so only once. */
  requestKey?: string;
}

/** Keeps what was typed when the composer had to close before it was saved. */
export function useKeptPost(brandId: string, postId: number | undefined) {
  const userId = useAppSelector((state) => state.auth.realUser?.id) ?? "";
  const name = `social-post:${brandId}:${postId ?? "new"}`;
  const [kept, setKept] = useState(() => {
    const { values, before, action, requestKey } = readDraft<SentPost>(userId, name) ?? {};
    return values && before && action ? { values, before, action, requestKey } : undefined;
  });
  return {
    kept,
    keep: (post: SentPost) => writeDraft(userId, name, post),
    forget() {
      forgetDraft(userId, name);
      setKept(undefined);
    },
  };
}
