import type * as Runtime from "electron";
import { desk, lacks } from "./machine";

export class MenuItem {
  /** The label, the name of the system's own command, or "-" for a separator. */
  readonly name: string;
  readonly enabled: boolean;
  /** Whether the item shows, and does something of the application's own. */
  readonly isCommand: boolean;
  readonly accelerator: string | undefined;
  readonly submenu: Menu | undefined;
  readonly click: () => void;

  constructor(options: Runtime.MenuItemConstructorOptions) {
    const { label, role, enabled = true, visible = true, accelerator, submenu, click } = options;
    this.isCommand = visible && click !== undefined;
    this.name = label ?? role ?? "-";
    this.enabled = enabled;
    this.accelerator = accelerator;
    this.submenu = Array.isArray(submenu) ? new Menu(submenu) : undefined;
    this.click = () => (click ? Reflect.apply(click, undefined, []) : lacks(`The command "${this.name}"`));
  }
}

export class Menu {
  static buildFromTemplate = (template: Runtime.MenuItemConstructorOptions[]): Menu => new Menu(template);
  static setApplicationMenu = (menu: Menu | null): void => void (desk.menuBar = menu);

  readonly items: MenuItem[];

  constructor(template: Runtime.MenuItemConstructorOptions[]) {
    this.items = template.map((options) => new MenuItem(options));
  }

  popup(): void {
    desk.contextMenus.push(this);
    desk.emit("menu", this);
  }

  /** Every item, those of submenus too. */
  allItems(): MenuItem[] {
    return this.items.flatMap((item) => item.submenu?.allItems() ?? item);
  }

  /** Does what a click on the item of this name does, or pressing these keys. */
  choose(nameOrKeys: string): void {
    const item = this.allItems().find(({ name, accelerator }) => nameOrKeys === name || nameOrKeys === accelerator);
    if (!item?.enabled) throw new Error(`The menu offers no "${nameOrKeys}"`);
    item.click();
  }
}
