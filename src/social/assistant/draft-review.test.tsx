/*
 * Shows the draft review on its own, outside the assistant's page, and follows one draft from edit
 * to approval. The callback's last value is checked on the way, because the surrounding screen
 * relies on it to know of unsaved text.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { NavigationContext, type Navigation } from "@/kernel/frame/navigation/navigation";
import { fill, press } from "@/test/screen";
import { showPiece } from "@/test/piece";
import { World } from "../../../local-api/world.ts";
import { suggestions } from "../../../local-api/social/assistant/suggestions.ts";
import { AssistantDraftReview } from "./AssistantDraftReview";

test("drafts are changed and approved where they are shown, and whoever shows them knows of unsaved changes", async () => {
  const world = new World();
  const [draft] = suggestions(world).all(
    ({ title, status }) => title === "Say when the doors open" && status === "pending",
  );
  const onUnsaved = vi.fn();
  // The second id belongs to no draft that the test has looked up; the first must remain usable
  // beside it.
  const ids = [Number(draft!.id), 9999];
  // The piece gets a navigation with nothing but a viewer without a user, hence the double cast.
  const review = (
    <NavigationContext value={{ viewer: { user: null } } as unknown as Navigation}>
      <AssistantDraftReview brandId="10" suggestionIds={ids} onUnsaved={onUnsaved} />
    </NavigationContext>
  );
  await showPiece(review, {
    world,
    cache: queryClient,
    catalogues: ["social", "socialAssistant", "socialPublish", "socialWorkflows"],
  });
  await press("Edit");
  await fill({ Caption: "Doors at half past six." });
  await waitFor(() => expect(onUnsaved).toHaveBeenLastCalledWith(true));
  await press("Approve with changes");
  await screen.findByText("Done");
  // Approval must withdraw the warning, or the surrounding screen would go on guarding text that
  // is already saved.
  expect(onUnsaved).toHaveBeenLastCalledWith(false);
  expect(draft).toMatchObject({ status: "applied", payload: { caption: "Doors at half past six." } });
});
