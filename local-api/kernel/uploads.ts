import { randomUUID } from "node:crypto";
import { cors } from "hono/cors";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

/** Where the storage service of the platform stands in this server. */
const STORAGE = "/_outside/storage";
const MEDIA = "/_outside/media";

const storedFiles = table<{ id: string; file: File }>();

/** Keeps a file that came with a request of its own, and gives its path. */
export const storeFile = (world: World, file: File): string =>
  storedFiles(world).add({ id: `${MEDIA}/${randomUUID()}/${encodeURIComponent(file.name)}`, file }).id;

const idAt = (address: string) => URL.parse(address, "http://localhost")?.pathname ?? "";

/** The uploaded file at a path or a full address. */
export const storedFileAt = (world: World, address: string): File | undefined =>
  storedFiles(world).find(idAt(address))?.file;

/** From then on, nothing opens at its address any more. */
export const removeStoredFile = (world: World, address: string): boolean => storedFiles(world).remove(idAt(address));

/** The contents of an uploaded file or a `data:` address. Any other address fails. */
export async function storedBytesAt(world: World, address: string): Promise<Uint8Array> {
  const file = address.startsWith("data:") ? await fetch(address) : storedFileAt(world, address);
  if (!file) throw new Refusal(404, "There is no such file");
  return new Uint8Array(await file.arrayBuffer());
}

/** Plays the file storage: signs upload forms, takes the files posted with them and serves these. */
export function addUploadRoutes({ app, world }: Api): void {
  const signatures = new Map<string, string>();

  app.post("/api/uploads", async (c) => {
    userOf(c, world);
    const { filename } = await readAttributes<{ filename?: string }>(c);
    if (!filename) throw new Refusal(422, "Validation failed", { fields: { filename: "Required" } });
    const key = `${randomUUID()}/${encodeURIComponent(filename)}`;
    const signature = randomUUID();
    signatures.set(key, signature);
    const url = new URL(STORAGE, c.req.url).href;
    return c.json({ aws: "LOCALSTORAGE", key, policy: "local", signature, url, dest: `${MEDIA}/${key}` });
  });

  // Pages of any origin post here, as to every public storage.
  app.use("/_outside/*", cors());
  app.post(STORAGE, async (c) => {
    const { key, signature, file } = await c.req.parseBody();
    const isSigned = typeof key === "string" && signatures.get(key) === signature;
    if (!isSigned || !(file instanceof File)) return c.text("AccessDenied", 403);
    signatures.delete(key);
    storedFiles(world).add({ id: `${MEDIA}/${key}`, file });
    return c.body(null, 200);
  });

  app.get(`${MEDIA}/*`, (c) => {
    const file = storedFileAt(world, c.req.url);
    if (!file) return c.notFound();
    // These files come from anywhere and share the dashboard's origin here.
    return c.body(file.stream(), 200, {
      "Content-Type": file.type || "application/octet-stream",
      "Content-Security-Policy": "sandbox",
      "X-Content-Type-Options": "nosniff",
    });
  });
}
