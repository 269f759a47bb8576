import { SESSION } from "./api.ts";
import { USERS } from "./seed.ts";
import { createApi } from "./server.ts";
import { World } from "./world.ts";

/** A new world with its API, and a client that is signed in as `user`. `as` gives another user's client of the same world. */
export function signIn(user: { id: string } = USERS.owner, world = new World(), app = createApi(world)) {
  const session = world.sessions.create({ userId: user.id, pendingTwoFactor: false });

  /** Paths are under "/api/", unless they start with a slash. */
  async function send(method: string, path: string, values?: object, headers: Record<string, string> = {}) {
    const answer = await app.request(path.startsWith("/") ? path : `/api/${path}`, {
      method,
      headers: { [SESSION]: session.id, ...headers },
      body: values instanceof FormData ? values : values && JSON.stringify(values),
    });
    const isJson = answer.headers.get("Content-Type")?.includes("json");
    const body = isJson ? await answer.json() : await answer.text();
    const errors: { details: string; meta?: { field?: string } }[] = body.errors ?? [];
    const refused = errors.flatMap(({ meta, details }) => (meta?.field ? [[meta.field, details] as const] : []));
    return { status: answer.status, body, data: body.data, fields: Object.fromEntries(refused) };
  }
  const sender = (method: string) => (path: string, values?: object, headers?: Record<string, string>) =>
    send(method, path, values, headers);

  return {
    world,
    app,
    send,
    get: (path: string) => send("GET", path),
    post: sender("POST"),
    put: sender("PUT"),
    patch: sender("PATCH"),
    delete: sender("DELETE"),
    as: (other: { id: string }) => signIn(other, world, app),
  };
}

export type Client = ReturnType<typeof signIn>;
