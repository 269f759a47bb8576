import { forgetAllDrafts } from "./drafts";

// What a sign-out cleans up in this page: caches, drafts and other things of the user who leaves.
export type SignOutStep = (userId: string | null) => void | Promise<void>;

const steps = new Set<SignOutStep>([forgetAllDrafts]);

export function onSignOut(step: SignOutStep): () => void {
  steps.add(step);
  return () => void steps.delete(step);
}

/** Runs every step; one that fails is reported and never keeps the user signed in. */
export async function runSignOutSteps(userId: string | null): Promise<void> {
  const results = await Promise.allSettled([...steps].map(async (step) => step(userId)));
  for (const result of results)
    if (result.status === "rejected") console.error("A step of the sign-out failed:", result.reason);
}
