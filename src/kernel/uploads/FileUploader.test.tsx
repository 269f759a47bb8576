/*
 * Follows one file through a failed upload, a second try and its removal, with storage replaced by
 * a mock. The second try stays open until `finish` is called, so the props can change while it
 * runs.
 */
import { act, render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import { FileUploader } from "./FileUploader";
import * as storage from "./upload-to-storage";

await loadTexts();

test("a failed upload is tried again, and its address reaches the form as it is by then", async () => {
  let finish = (_address: string) => {};
  vi.spyOn(storage, "uploadToStorage")
    .mockRejectedValueOnce(new Error("Offline"))
    .mockImplementationOnce(() => new Promise((resolve) => (finish = resolve)));
  const [early, late, onUploadFailed] = [vi.fn(), vi.fn(), vi.fn()];
  const { rerender } = render(<FileUploader label="Poster" onChange={early} onUploadFailed={onUploadFailed} />);

  await userEvent.upload(screen.getByLabelText("Poster"), new File([], "poster.png"));
  await userEvent.click(await screen.findByRole("button", { name: "Try again" }));
  // The field gets another `onChange` in mid-upload. The address must go to this one, since the
  // early one may hold an outdated form.
  rerender(<FileUploader label="Poster" value="/media/old.png" onChange={late} />);
  await act(async () => finish("/media/poster.png"));
  // Removing reports "" to `onChange`, which is the second call expected below.
  await userEvent.click(screen.getByRole("button", { name: "Remove file" }));

  expect(onUploadFailed).toHaveBeenCalledOnce();
  expect(early).not.toHaveBeenCalled();
  expect(late.mock.calls).toEqual([["/media/poster.png"], [""]]);
});
