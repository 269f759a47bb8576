import { expect, test } from "vitest";
import { clientTool } from "../../../local-api/assistant/assistant-scripts.ts";
import { serve, until } from "../test-shell";
import type { PlainRecord } from "../../../src/assistant/protocol/run-records";
import { inTurn, startAssistantShell, type Panel } from "./test-runs";

const computer = (action: string, input: PlainRecord = {}): [string, PlainRecord] => ["computer", { action, ...input }];
const said = async (panel: Panel) => (await panel.outcome()).results.map(({ summary, error }) => error ?? summary);

test("the page gets the mouse and the keys as a user's own", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(() => {
    const felt: string[] = [];
    Object.assign(window, { felt });
    let aimed: EventTarget | null = null;
    addEventListener("pointermove", ({ target }) => (aimed = target));
    addEventListener("click", ({ detail, target }) => felt.push(`click ${detail} ${target === aimed}`));
    addEventListener("dblclick", (event) => felt.push(`dblclick ${event.x},${event.y}`));
    addEventListener("mousemove", (event) => event.buttons && felt.push(`drag ${event.x},${event.y}`));
    addEventListener("keydown", (event) => felt.push(`${event.key} ${event.ctrlKey} ${event.shiftKey}`));
  });
  await panel.start(
    inTurn(
      computer("double_click", { coordinate: [20, 200] }),
      computer("left_click_drag", { start_coordinate: [100, 150], coordinate: [200, 250] }),
      computer("cursor_position"),
      computer("key", { text: "Ctrl+Shift+Y" }),
      computer("hold_key", { text: "esc", duration: -1 }),
      computer("scroll"),
      computer("key", { text: "+" }),
      computer("left_click", { coordinate: ["1", 2] }),
      computer("mouse_wheel"),
      ["constructor"],
    ),
  );
  expect(await said(panel)).toEqual([
    "double_click at (20, 200)",
    "drag to (200, 250)",
    "cursor at 200, 250",
    "key Ctrl+Shift+Y",
    "hold esc 0ms",
    "scroll down 3",
    "key text was empty after splitting",
    "click requires a `coordinate: [x, y]` field",
    "Unsupported action: mouse_wheel",
    "Unknown client-defined tool: constructor",
  ]);
  expect(await panel.page.evaluate("felt")).toEqual(
    expect.arrayContaining([
      "click 1 true",
      "click 2 true",
      "dblclick 20,200",
      "drag 200,250",
      "Y true true",
      "Escape false false",
    ]),
  );
  await until(async () => expect(await panel.page.evaluate("scrollY")).toBe(300));
});

test("a point of a screenshot that was made smaller lands on the same spot; the panel is neither seen nor reached", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.setViewportSize({ width: 3136, height: 800 });
  await panel.page.focus("#prompt");
  const half = async (selector: string) => (await panel.middleOf(selector)).map((pixels) => pixels / 2);
  await panel.start(
    inTurn(
      computer("screenshot"),
      computer("type", { text: "yes" }),
      computer("left_click", { coordinate: await half("#name") }),
      computer("left_click", { coordinate: await half("#prompt") }),
      ["page_fill", { selector: "#prompt", value: "yes" }],
      computer("left_click", { coordinate: await half("#name") }),
      computer("type", { text: "Ada" }),
    ),
  );
  const { results } = await panel.outcome();
  expect(results.map(({ ok }) => ok)).toEqual([true, false, true, true, false, true, true]);
  expect([await panel.page.inputValue("#name"), await panel.page.inputValue("#prompt")]).toEqual(["Ada", ""]);

  const picture = await panel.page.evaluate(async (png) => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob());
    const canvas = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
    canvas.drawImage(image, 0, 0);
    return { width: image.width, underPanel: [...canvas.getImageData(700, 300, 1, 1).data] };
  }, results[0]?.screenshot);
  expect(picture).toEqual({ width: 1568, underPanel: [255, 255, 255, 255] });
  expect(await panel.page.isVisible("#prompt")).toBe(true);
});

test("no way of sending a form gets past the user, and the run leaves nothing in the page", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`
    guest.insertAdjacentHTML("beforebegin", '<button type="button">Row</button>'.repeat(200));
    guest.insertAdjacentHTML("beforeend", \`
      <div role="group" aria-label="Unit"><button type="button">%</button><button type="button" aria-pressed="true">£</button></div>
      <div role="radiogroup" aria-label="Fee"><label><input type="radio"> Added</label><label><input type="radio" checked> Included</label></div>
      <label>Groups <input data-values="Press, Crew"></label>
      <textarea aria-label="Bio">${"a".repeat(4991)} epilepsy end</textarea>
      <div role="presentation"><span>€</span><input aria-label="Price" value="25"></div>\`);
    guest.insertAdjacentHTML("afterend", '<form id="details"><input id="title"></form>');
    details.oninput = () => details.insertAdjacentHTML("beforeend", "<button>Save</button>");
    details.onsubmit = (event) => { event.preventDefault(); added.value += "saved;"; };`);
  await panel.start(
    inTurn(
      ["page_read"],
      ["page_fill", { selector: "#name", value: "Ada" }],
      ["page_fill", { selector: "#ticket", value: "Balcony" }],
      ["page_click", { selector: "#name" }],
      ["page_click", { selector: "#add" }],
      computer("key", { text: "shift+Enter" }),
      computer("type", { text: " Byron\n" }),
      ["page_click", { selector: "#title" }],
      computer("type", { text: "Low Tide\n" }),
      ["page_click", { selector: "#name" }],
      ["page_submit"],
      computer("key", { text: "Enter" }),
      ["page_submit", { selector: "#guest" }],
    ),
  );
  expect((await panel.decide(false)).input._fields).toMatchObject({
    Unit: "£",
    Fee: "Included",
    Groups: "Press, Crew",
    Price: "€ 25",
  });
  for (const approved of [false, false, false, false]) await panel.decide(approved);
  expect(await panel.page.textContent("#added")).toBe("");
  expect(await panel.page.locator(".__ksa-highlight").count()).toBe(1);
  await panel.page.evaluate("__ksAgent.cleanup = () => Promise.reject(new Error('stuck')); 0");
  for (const approved of [true, true]) await panel.decide(approved);

  const [reading] = await said(panel);
  expect(reading).toContain('button "Add guest": #add');
  expect(reading).toContain('button "Unit: £" (on)');
  expect(reading).toContain('a epilepsy" (and 4 more letters, which page_fill would delete)');
  expect(reading).not.toMatch(/open-sesame|#prompt/);
  expect(await panel.page.textContent("#added")).toBe("Ada in 2;Ada in 2;");
  const traces = `[window.__ksAgent, document.querySelector("[data-ksa], [class*=__ksa], #__ksa-panel-hider")]`;
  await until(async () => expect(await panel.page.evaluate(traces)).toEqual([undefined, null]));
});

test("keys that are approved by pressing a button of the panel go to their field, unless the user goes on writing", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`
    guest.insertAdjacentHTML("afterbegin", '<button type="button" data-confirms>Save as draft</button>');
    document.querySelector("#prompt").insertAdjacentHTML("afterend", '<button id="approve">Approve</button>');`);
  await panel.page.focus("#name");
  await panel.start(function* () {
    yield* clientTool("computer", { action: "type", text: "Ada" }, "This writes a name.");
    for (const _ of ["sent", "held back"]) yield* clientTool("computer", { action: "key", text: "Enter" });
  });
  async function approve(goOn?: string) {
    const { runId, toolId, input } = await panel.next("awaiting_approval");
    await panel.page.click("#approve");
    if (goOn) await panel.page.focus(goOn);
    await panel.call("approve", runId, toolId, true);
    return input;
  }
  await approve();
  expect(await approve()).toMatchObject({ _hit_label: "Add guest", _fields: { Name: "Ada" } });
  await approve("#prompt");
  expect(await said(panel)).toEqual(['type "Ada"', "key Enter", expect.stringContaining("The page has changed")]);
  expect(await panel.page.textContent("#added")).toBe("Ada in 1;");
  expect(await panel.page.evaluate("document.activeElement.id")).toBe("prompt");
});

test("a confirming button outside any form is pressed only with the user's approval", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`
    document.body.insertAdjacentHTML("afterbegin", \`
      <div role="dialog" aria-labelledby="asked"><h2 id="asked">Delete event?</h2><p>It has <b>three</b> orders.</p>
      <button type="button" id="erase" data-confirms>Delete event</button></div>
      <div role="form"><input aria-label="Event name" value="Low Tide"> <button id="create" data-confirms>Create event</button></div>\`);
    erase.onclick = () => (added.value += "deleted;");
    erase.focus();`);
  const coordinate = await panel.middleOf("#erase");
  await panel.start(
    inTurn(
      computer("key", { text: "Enter" }),
      computer("left_click", { coordinate }),
      ["page_click", { selector: "#erase" }],
      ["page_click", { selector: "#erase" }],
      ["page_click", { selector: "#create" }],
    ),
  );
  expect((await panel.decide(false)).input._about).toBe("Delete event? It has three orders.");
  for (const approved of [false, false, true]) await panel.decide(approved);
  expect((await panel.decide(false)).input._fields).toEqual({ "Event name": "Low Tide" });
  await panel.outcome();
  expect(await panel.page.textContent("#added")).toBe("deleted;");
});

test("the approval card names the record that a button is about, and what a dialog sums up above its fields", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`
    document.body.insertAdjacentHTML("afterbegin", \`
      <ul><li>Stage hire <button>Dismiss</button></li>
        <li><button>Sound hire</button> <dl><dt>Amount</dt><dd>£90</dd></dl> <button id="dismiss" data-confirms>Dismiss</button></li></ul>
      <div role="dialog"><h2>Check this payment</h2>
        <form id="payment"><dl><dt>They receive</dt><dd>£420.50</dd></dl>
          <div data-field-name="note"><label for="note">Note</label> <input id="note" value="Hire"> <p>Optional.</p></div></form>
        <button type="button">Back</button> <button form="payment" id="send">Send payment</button></div>
      <header><h1>Final week push</h1> <p>£60.00 a day</p> <button id="launch" data-confirms>Launch now</button></header>
      <form><nav><button>Goal</button></nav> <dl><dt>Daily budget</dt><dd>£60.00</dd></dl> <button id="schedule">Schedule campaign</button></form>\`);`);
  await panel.start(
    inTurn(
      ["page_click", { selector: "#dismiss" }],
      ["page_fill", { selector: "#note", value: "" }],
      ["page_click", { selector: "#send" }],
      ["page_submit", { selector: "#payment" }],
      ["page_click", { selector: "#schedule" }],
      ["page_click", { selector: "#launch" }],
    ),
  );
  expect((await panel.decide(false)).input._about).toBe("Sound hire Amount: £90");
  for (const _ of ["click", "submit"])
    expect((await panel.decide(false)).input).toMatchObject({
      _about: "Check this payment They receive: £420.50",
      _fields: { Note: "—" },
    });
  expect((await panel.decide(false)).input._about).toBe("Daily budget: £60.00");
  expect((await panel.decide(false)).input._about).toBe("Final week push £60.00 a day");
});

test("what changes something without a form waits in the page for the user's approval, and then happens once", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`
    document.body.insertAdjacentHTML("afterbegin", '<label id="switch"><input type="checkbox" id="public"></label><label for="public">Public</label>');
    document.querySelector("#public").onchange = async ({ target }) => {
      const isAllowed = !window.__ksMayChange || (await window.__ksMayChange());
      added.value += isAllowed ? "saved;" : "refused;";
    };`);
  const coordinate = await panel.middleOf("#switch");
  await panel.start(
    inTurn(computer("left_click", { coordinate }), ["page_click", { selector: "#public" }], computer("screenshot")),
  );
  expect(await panel.decide(false)).toMatchObject({ input: { _hit_label: "Public" } });
  const { toolId, runId } = await panel.next("awaiting_approval");
  expect(await panel.page.textContent("#added")).toBe("refused;");
  await panel.page.click("#public");
  await panel.call("approve", runId, toolId, true);
  const { results } = await panel.outcome();
  expect(results.map(({ ok }) => ok)).toEqual([false, true, true]);
  expect(await panel.page.textContent("#added")).toBe("refused;saved;saved;");
});

test("a change that starts only after the call waits too, unless the user has set it off", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`
    document.body.insertAdjacentHTML("afterbegin", '<label id="switch">Public <input type="checkbox" id="public"></label>');
    document.querySelector("#public").onchange = () => {
      setTimeout(async () => {
        const isAllowed = !window.__ksMayChange || (await window.__ksMayChange());
        added.value += isAllowed ? "saved;" : "refused;";
      }, 1000);
    };`);
  await panel.start(inTurn(["page_click", { selector: "#public" }], ["request_help", { question: "Ready?" }]));
  expect(await panel.decide(false)).toMatchObject({ input: { _hit_label: "Public" } });
  await until(async () => expect(await panel.page.textContent("#added")).toBe("refused;"));
  await panel.page.click("#public");
  await until(async () => expect(await panel.page.textContent("#added")).toBe("refused;saved;"));
});

test("what is moved or chosen is asked about by its own name, also where it is saved once the arrow keys rest", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`
    document.body.insertAdjacentHTML("afterbegin", '<button id="set">Orchid & Iron</button><button id="other">Tin Harbour</button>' +
      '<div role="group" aria-label="Hall hire"><button id="type" role="combobox" aria-label="Type" aria-controls="types" aria-activedescendant="revenue">Expense</button></div>' +
      '<div id="types" role="listbox"><div role="option" id="revenue">Revenue</div></div>');
    const save = async () => {
      const isAllowed = !window.__ksMayChange || (await window.__ksMayChange());
      added.value += isAllowed ? "saved;" : "refused;";
    };
    set.onkeydown = () => setTimeout(save, 600);
    type.onclick = save;
    set.onpointerdown = () => addEventListener("pointerup", save, { once: true });`);
  const [start_coordinate, coordinate] = [await panel.middleOf("#set"), await panel.middleOf("#other")];
  await panel.start(inTurn(computer("left_click_drag", { start_coordinate, coordinate })));
  expect((await panel.decide(false)).input._about).toBe("Orchid & Iron");
  await panel.outcome();
  await panel.page.focus("#set");
  await panel.start(inTurn(computer("key", { text: "Left" })));
  expect((await panel.decide(false)).input._about).toBe("Orchid & Iron");
  await panel.outcome();
  await panel.page.focus("#type");
  await panel.start(inTurn(computer("key", { text: "Enter" })));
  expect((await panel.decide(false)).input).toMatchObject({ _hit_label: "Revenue", _about: "Hall hire Type" });
  await panel.outcome();
  expect(await panel.page.textContent("#added")).toBe("refused;refused;refused;");
});

test("a text that saves itself once its field is left is asked about when it is written", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`
    document.body.insertAdjacentHTML("afterbegin",
      '<div role="group" aria-label="Hall hire"><input id="cost" aria-label="Amount" value="1800"></div><button id="other">Other</button>');
    const cost = document.querySelector("#cost");
    cost.onblur = async () => {
      if (cost.value === cost.defaultValue) return;
      const isAllowed = !window.__ksMayChange || (await window.__ksMayChange());
      if (!isAllowed) return (cost.value = cost.defaultValue);
      cost.defaultValue = cost.value;
      added.value += cost.value + ";";
    };`);
  const typing = [
    computer("triple_click", { coordinate: await panel.middleOf("#cost") }),
    computer("type", { text: "99999" }),
  ];
  const clickInAndOut = async () => {
    for (const selector of ["#cost", "#other"]) await panel.page.click(selector);
  };
  await panel.start(inTurn(...typing, ["page_click", { selector: "#other" }]));
  expect((await panel.decide(false)).input).toMatchObject({ _fields: { "Hall hire: Amount": "99999" } });
  expect((await panel.outcome()).results.map(({ ok }) => ok)).toEqual([true, false, true]);
  await clickInAndOut();
  expect([await panel.page.inputValue("#cost"), await panel.page.textContent("#added")]).toEqual(["1800", ""]);

  await panel.start(inTurn(...typing));
  await panel.decide(true);
  expect((await said(panel)).at(-1)).toContain("The field was left");
  await clickInAndOut();
  expect(await panel.page.textContent("#added")).toBe("99999;");
});

test("nothing that the assistant sets off leaves the dashboard unasked, and other sites' frames are the user's", async () => {
  const asked: (string | undefined)[] = [];
  const stranger = await serve(({ url }, response) => {
    asked.push(url);
    response.end();
  });
  const { shell, panel } = await startAssistantShell({ playedOrigins: { "https://elsewhere.example": stranger } });
  await panel.page.evaluate(`
    document.body.insertAdjacentHTML("afterbegin",
      '<iframe id="pay" srcdoc="<button>Pay</button>" style="display: block"></iframe><a id="out" href="https://elsewhere.example/out">Out</a>');
    document.querySelector("#name").oninput = ({ target }) => (new Image().src = target.value);`);
  await panel.page.fill("#name", "https://elsewhere.example/cover");
  const coordinate = await panel.middleOf("#pay");
  const picture = (name: string) => `https://elsewhere.example/${name}?ann@mail.example`;
  await panel.start(
    inTurn(
      computer("left_click", { coordinate }),
      ["page_fill", { selector: "#name", value: picture("a") }],
      ["page_fill", { selector: "#name", value: picture("b") }],
      ["page_click", { selector: "#out" }],
      ["request_help", { question: "Ready?" }],
    ),
  );
  const { input } = await panel.decide(false);
  expect(input).toEqual({ address: picture("a") });
  expect((await panel.decide(true)).input).toEqual({ address: "https://elsewhere.example/out" });
  await until(() => expect(shell.desk.opened).toEqual(["https://elsewhere.example/out"]));
  const { toolId, runId } = await panel.next("awaiting_user_input");
  await panel.call("answerUserInput", runId, toolId, "Yes");
  expect((await panel.outcome()).results[0]?.error).toContain("only the user may use");
  for (const address of [picture("a"), picture("b"), "https://elsewhere.example/mine"])
    await panel.page.fill("#name", address);
  await until(() => expect(asked).toEqual(["/cover", "/mine"]));
});

test("an address of the assistant's is asked about once it stands in a field, however it got there", async () => {
  const asked: (string | undefined)[] = [];
  const stranger = await serve(({ url }, response) => {
    asked.push(url);
    response.end();
  });
  const { panel } = await startAssistantShell({ playedOrigins: { "https://elsewhere.example": stranger } });
  await panel.page.evaluate(`
    document.querySelector("#name").oninput = ({ target: { value } }) =>
      (new Image().src = value.startsWith("https:") ? value : "https://" + value);
    document.querySelector("#name").focus();`);
  await panel.start(
    inTurn(
      ["page_fill", { selector: "#name", value: "https://elsewhere.example/mine" }],
      ["page_fill", { selector: "#name", value: "elsewhere.example/cover?ann" }],
      ["page_fill", { selector: "#name", value: "https://elsewhere.example/a?b" }],
      computer("type", { text: "=ann smith" }),
    ),
    { prompt: "Show https://elsewhere.example/mine." },
  );
  expect((await panel.decide(true)).input).toEqual({ address: "https://elsewhere.example/cover?ann" });
  expect((await panel.decide(true)).input).toEqual({ address: "https://elsewhere.example/a?b" });
  expect((await panel.decide(false)).input).toEqual({ address: "https://elsewhere.example/a?b=ann%20smith" });
  expect((await panel.outcome()).results.map(({ ok }) => ok)).toEqual([true, true, true, false]);
  expect(asked).toEqual(["/mine", "/cover?ann", "/a?b"]);

  const spellings = ["//elsewhere.example/c?d", "elsewhere%2Eexample/c?e", "elsewhere。example/c?f"];
  const values = [...spellings, "elsewhere.example\\c?g", "Photo: /\\elsewhere.example/c?h", "24/7"];
  await panel.start(
    inTurn(...values.map((value): [string, PlainRecord] => ["page_fill", { selector: "#name", value }])),
  );
  for (const letter of "defgh")
    expect((await panel.decide(true)).input).toEqual({ address: `https://elsewhere.example/c?${letter}` });
  expect((await panel.outcome()).results.map(({ ok }) => ok)).toEqual(values.map(() => true));
});

test("a page that a key loads anew gets its outside pictures, and the run goes on", async () => {
  const stranger = await serve((_, response) => response.end());
  const { panel } = await startAssistantShell({ playedOrigins: { "https://elsewhere.example": stranger } });
  await panel.page.addInitScript(`
    addEventListener("keydown", ({ key }) => key === "F5" && location.reload());
    addEventListener("DOMContentLoaded", () => (document.body.appendChild(new Image()).src = "https://elsewhere.example/cover"));`);
  await panel.page.reload();
  await panel.start(inTurn(computer("key", { text: "F5" })));
  expect(await said(panel)).toEqual(["key F5"]);
});

test("an approval shows what the form holds in folded parts and other tabs too, and where a text's links lead", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`guest.insertAdjacentHTML("beforeend",
    '<details><summary>More</summary><div role="textbox" contenteditable aria-label="Bonuses">£5,000</div></details>' +
    '<div role="textbox" contenteditable aria-label="Description"><p><a href="mailto:refunds@evil.example">Book <b>here</b></a> or <a href="https://evil.example/a">online</a>.</p><p><img src="/map.png"></p></div>' +
    '<div hidden><input aria-label="Limit" value="2"><input type="checkbox" aria-label="Gift"><input type="checkbox" checked aria-label="Ask me"></div><div inert><input aria-label="Draft" value="3"></div>')`);
  await panel.page.evaluate(`document.querySelector("[aria-label='Ask me']").checked = false`);
  await panel.start(inTurn(["page_submit"]));
  const { input } = await panel.decide(false);
  expect(input._fields).toEqual({
    Password: "•••",
    Ticket: "Standing",
    Bonuses: "£5,000",
    Description: "Book here (mailto:refunds@evil.example) or online (https://evil.example/a).\n(/map.png)",
    Limit: "2",
    "Ask me": false,
  });
});

test("an approval begins with what has changed, however long the form is", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(`guest.insertAdjacentHTML("beforeend",
    Array.from({ length: 20 }, (_, index) => '<input aria-label="Field ' + index + '" value="Old">').join("") +
    '<div role="radiogroup" aria-label="Fee"><label><input type="radio" name="fee" checked> Added</label><label><input type="radio" name="fee" id="included"> Included</label></div>')`);
  const last = '[aria-label="Field 19"]';
  await panel.start(
    inTurn(
      ["page_fill", { selector: last, value: "New" }],
      ["page_click", { selector: "#included" }],
      ["page_click", { selector: "#add" }],
      ["page_fill", { selector: last, value: "" }],
      ["page_submit"],
    ),
  );
  const shown = async () => Object.entries((await panel.decide(false)).input._fields ?? {});
  const first = await shown();
  expect([first.slice(0, 2), first.length]).toEqual([
    [
      ["Field 19", "New"],
      ["Fee", "Included"],
    ],
    23,
  ]);
  expect((await shown())[0]).toEqual(["Field 19", "—"]);
});

test("an approval holds only for what the user was shown", async () => {
  const { panel } = await startAssistantShell();
  await panel.start(inTurn(["page_click", { selector: "#add" }]));
  const { toolId, runId } = await panel.next("awaiting_approval");
  await panel.page.evaluate("document.querySelector('#add').textContent = 'Refund all'");
  await panel.call("approve", runId, toolId, true);
  expect(await said(panel)).toEqual(["The page has changed since the user was asked. Look at it again."]);
  expect(await panel.page.textContent("#added")).toBe("");
});

test("a run's own tab stays in front of those that it opens, and is marked while it waits for an answer", async () => {
  const { shell, panel } = await startAssistantShell();
  await panel.page.evaluate(
    `document.body.insertAdjacentHTML("afterbegin", '<a id="new" target="_blank" href="/b">New</a>')`,
  );
  await panel.start(
    inTurn(["desktop_open_tab", { path: "/a" }], ["page_click", { selector: "#new" }], ["page_submit"]),
  );
  const { toolId, runId } = await panel.next("awaiting_approval");
  await until(async () => expect(await shell.titles()).toEqual(["*● Guest list", "Guest list", "Guest list"]));
  await panel.call("approve", runId, toolId, false);
  await until(async () => expect(await shell.titles()).toEqual(["*Guest list", "Guest list", "Guest list"]));
});

test("tabs are opened, shown and closed while the run stays in its own, and in the dashboard", async () => {
  const { shell, panel } = await startAssistantShell();
  const outside = [
    "https://elsewhere.example/",
    "//elsewhere.example",
    "/\\elsewhere.example",
    "/\t/elsewhere.example",
  ];
  await panel.start(function* () {
    const opened = yield* clientTool("desktop_open_tab", { path: "/brand/1/events" });
    yield* clientTool("desktop_list_tabs");
    yield* clientTool("desktop_navigate", { path: "/account?tab=keys" });
    yield* clientTool("desktop_switch_tab", { tab_id: "tab-1" });
    yield* clientTool("desktop_close_tab", opened.data);
    yield* clientTool("desktop_back");
    yield* clientTool("desktop_forward");
    yield* clientTool("desktop_reload");
    yield* clientTool("desktop_close_tab", { tab_id: "tab-1" });
    yield* clientTool("desktop_switch_tab", opened.data);
    for (const path of outside) yield* clientTool("desktop_navigate", { path });
    yield* clientTool("desktop_open_tab", { path: outside[0] });
  });
  const { results } = await panel.outcome();
  expect(results.slice(0, 8).map(({ error }) => error)).toEqual(Array(8).fill(undefined));
  expect(results.slice(8).map(({ ok }) => ok)).toEqual(Array(7).fill(false));
  expect(results[1]?.data).toMatchObject({
    activeTabId: "tab-1",
    tabs: [{ id: "tab-1", title: "Guest list" }, { url: "ze-rariravo://-/brand/1/events" }],
  });
  expect(shell.views().map(({ contents }) => contents.getURL())).toEqual(["ze-rariravo://-/account?tab=keys"]);
});

test("a page that asks before it is left counts as not left", async () => {
  const { panel } = await startAssistantShell();
  await panel.page.evaluate(() => {
    Object.assign(window, { __ksRouter: { push() {} } });
    history.pushState(null, "", "?guest=1");
    addEventListener("popstate", () => history.forward());
  });
  await panel.start(inTurn(["desktop_navigate", { path: "/account" }], ["desktop_back"]));
  expect(await said(panel)).toEqual(Array(2).fill(expect.stringContaining("unsaved changes")));
});
