/*
 * Follows a file from the API's signed form to its public address, first through uploadToStorage
 * alone and then through useUpload in a rendered field. Two stubs stand in for the network: fetch
 * answers with the form, and StorageRequest takes the place of XMLHttpRequest and waits until the
 * test reports progress or a status. Its list of sent requests is shared by the tests and so
 * emptied before each one.
 */
import { act, render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { appConfig } from "../config";
import { uploadToStorage } from "./upload-to-storage";
import { UploadOverlay } from "@/kit/files/UploadOverlay";
import { useUpload } from "./useUpload";

/** The browser's request, answered by the test. */
class StorageRequest {
  static sent: StorageRequest[] = [];
  upload: { onprogress?: (event: { lengthComputable: boolean; loaded: number; total: number }) => void } = {};
  onload?: () => void;
  onerror?: () => void;
  onabort?: () => void;
  status = 0;
  url = "";
  body = new FormData();
  open(_method: string, url: string) {
    this.url = url;
  }
  send(body: FormData) {
    this.body = body;
    StorageRequest.sent.push(this);
  }
  abort() {
    // Calls onabort at once, so the upload's promise is rejected before abort returns.
    this.onabort?.();
  }
  answer(status: number) {
    this.status = status;
    this.onload?.();
  }
}

const form = { aws: "id", key: "a/b.png", policy: "p", signature: "s", url: "https://storage.example", dest: "/b.png" };
const poster = new File(["picture"], "b.png", { type: "image/png" });
/**
 * The count is of all requests sent in the test so far, not of new ones. The wait is needed
 * because the file is posted only after the API has answered with the form.
 */
const nextRequest = async (count = 1) => {
  await waitFor(() => expect(StorageRequest.sent).toHaveLength(count));
  return StorageRequest.sent.at(-1)!;
};

beforeEach(() => {
  StorageRequest.sent = [];
  vi.stubGlobal("XMLHttpRequest", StorageRequest);
  vi.stubGlobal("fetch", async () => Response.json(form));
  appConfig.CDN_URL = "https://media.example";
});

test("a file is posted with its signed form and gets its public address", async () => {
  const progress: number[] = [];
  const upload = uploadToStorage(poster, (percent) => progress.push(percent));
  const request = await nextRequest();
  // One of three bytes rounds to 33; the next event has no known length and reports nothing.
  request.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 3 });
  request.upload.onprogress?.({ lengthComputable: false, loaded: 2, total: 0 });
  request.answer(200);
  expect(await upload).toBe("https://media.example/b.png");
  expect(progress).toEqual([33]);
  expect(request.url).toBe(form.url);
  // No Content-Type is among them, as this form brings none.
  expect([...request.body.keys()]).toEqual([
    "AWSAccessKeyId",
    "acl",
    "success_action_status",
    "key",
    "policy",
    "signature",
    "file",
  ]);
});

test.each([
  ["https://media.example/", "/b.png"],
  ["https://media.example/", "b.png"],
])("between %s and %s stands one slash", async (host, dest) => {
  // In the first row both sides bring a slash and the setting's is cut; in the second the
  // setting's is the only one and stays.
  appConfig.CDN_URL = host;
  vi.stubGlobal("fetch", async () => Response.json({ ...form, dest }));
  const upload = uploadToStorage(poster);
  (await nextRequest()).answer(200);
  expect(await upload).toBe("https://media.example/b.png");
});

test("the storage must answer 200", async () => {
  const upload = uploadToStorage(poster);
  // 204 counts as success in HTTP, yet the upload accepts 200 alone, the status its form asks for
  // in success_action_status.
  (await nextRequest()).answer(204);
  await expect(upload).rejects.toThrow("204");
});

test("an upload can fail, be retried and be cancelled", async () => {
  const user = userEvent.setup();
  function PosterField() {
    const { start, cancel, retry, url, ...state } = useUpload();
    return (
      <>
        <button onClick={() => start(poster)}>Choose</button>
        <UploadOverlay {...state} hasFile={!!url} onCancel={cancel} onRetry={retry} label="Drop a picture" />
        {url && <img src={url} alt="Poster" />}
      </>
    );
  }
  render(<PosterField />, { wrapper: withTexts(await loadTexts()) });

  await user.click(screen.getByText("Choose"));
  const refused = await nextRequest();
  act(() => refused.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 2 }));
  expect(screen.getByRole<HTMLProgressElement>("progressbar").value).toBe(50);
  act(() => refused.answer(403));
  await user.click(await screen.findByText("Try again"));

  const cancelled = await nextRequest(2);
  await user.click(screen.getByText("Cancel"));
  // Cancelling has already rejected the upload, so this late 200 can't bring the picture back.
  act(() => cancelled.answer(200));
  expect(screen.getByText("Drop a picture")).toBeTruthy();

  await user.click(screen.getByText("Choose"));
  const accepted = await nextRequest(3);
  act(() => accepted.answer(200));
  expect(await screen.findByAltText("Poster")).toHaveProperty("src", "https://media.example/b.png");
  expect(screen.queryByText("Drop a picture")).toBeNull();
});
