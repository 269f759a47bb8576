import { apiFetch } from "../api/api-fetch";
import { appConfig } from "../config";

/** The API's leave to put one file into the public storage. */
interface StorageForm {
  aws: string;
  key: string;
  policy: string;
  signature: string;
  contentType?: string;
  /** Where the form is posted. */
  url: string;
  /** The file's path under the media address. */
  dest: string;
}

export class StorageRefusal extends Error {
  override name = "StorageRefusal";
  constructor(readonly status: number) {
    super(`The file storage answered ${status}.`);
  }
}

/** Told the percentage that has been sent. */
export type UploadProgress = (percent: number) => void;

/** Puts a file into the public storage and gives its address; rejects when that fails or the signal stops it. */
export async function uploadToStorage(file: File, onProgress?: UploadProgress, signal?: AbortSignal): Promise<string> {
  const body = JSON.stringify({ filename: file.name });
  const form = await apiFetch<StorageForm>("/api/uploads", { method: "POST", body, signal });
  await post(form.url, storageFields(form, file), onProgress, signal);
  // One slash between them, where both bring it. A path without one relies on the setting's own.
  return (form.dest.startsWith("/") ? appConfig.CDN_URL.replace(/\/$/, "") : appConfig.CDN_URL) + form.dest;
}

// The storage ignores every field after the file.
function storageFields({ aws, key, policy, signature, contentType }: StorageForm, file: File): FormData {
  const fields = new FormData();
  fields.append("AWSAccessKeyId", aws);
  fields.append("acl", "public-read");
  fields.append("success_action_status", "200");
  fields.append("key", key);
  fields.append("policy", policy);
  fields.append("signature", signature);
  if (contentType) fields.append("Content-Type", contentType);
  fields.append("file", file);
  return fields;
}

// The page's own fetch can't tell how much it has sent.
function post(url: string, body: FormData, onProgress?: UploadProgress, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    const request = new XMLHttpRequest();
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable && total > 0) onProgress?.(Math.round((loaded / total) * 100));
    };
    request.onload = () => (request.status === 200 ? resolve() : reject(new StorageRefusal(request.status)));
    request.onerror = () => reject(new Error("The file storage could not be reached."));
    request.onabort = () => reject(signal?.reason);
    signal?.addEventListener("abort", () => request.abort(), { once: true });
    request.open("POST", url);
    request.send(body);
  });
}
