import type { LoginReply } from '@/common/session/records'
import type { Practice, PracticeRequest, World } from './practice'
import type { PracticeUser, RecyclingUser } from './users'

export type Handler = (request: PracticeRequest, world: World, practice: Practice) => unknown

/** Gives the reply that would go out without the caller; to another request where one is passed. */
export type Next = <Reply = unknown>(request?: PracticeRequest) => Promise<Reply>

/** Answers the requests that are its own and passes the others on, or adds to the reply of `next`. */
export type Extension = (request: PracticeRequest, world: World, next: Next) => unknown

/** A link of /practice: a page of the app, opened by the named account, or any other address. */
export type Link = PageLink | { text: string; href: string }

export interface PageLink {
  text: string
  as: string
  page: string
  /** What the opener would have handed to the page, by the hand-over's name. "{origin}" begins a web address. */
  handOver?: Record<string, unknown>
  /** What a web page that leads there would have left in the phone's storage, by its key. */
  stored?: Record<string, unknown>
}

export interface Code {
  text: string
  code: string
}

/** A name alone gets its position as its code, counted from 1. */
export type DictionaryEntry = string | [code: string, name: string]

/**
 * What one business area, or a part of it, brings to the practice backend. Every file under practice/areas that
 * exports one as its default is found by itself, and is named by its path there: "network", "oldBatteries/orders".
 *
 * - An endpoint is named "<prefix> <path>", on the order server "order <sid>/<optCode>".
 * - A handler gives the reply: `ok` and `no` for most backends, `okBody` and `noBody` for the newer sales services,
 *   `done` and `refused` for the order server, a `PracticeFile` for anything else. What it throws is a fault of ours
 *   and is reported as one.
 * - An endpoint, an account and a dictionary group have one owner. To take one over, remove it where it stood.
 * - Records live in `world` only, never in a module: edited files are loaded anew and find them there, and every test
 *   has a world of its own, copied from the samples. So they are plain data, without functions or classes. A changed
 *   sample record shows after /practice/reset.
 */
export interface Area {
  /** The heading on /practice; files with the same title stand under one. */
  title: string
  /** The areas whose accounts or records this one builds on, each a file or a whole folder. "accounts" goes unsaid. */
  after?: string[]
  /** The area's people and firms. Those with an `account` name are listed on /practice. */
  accounts?(world: World): (PracticeUser | RecyclingUser)[]
  /**
   * Boxes to add, by menu and group: `{ shop: { XDCCG: 'XDCK KCCJ' } }`. A group without boxes is a tab, and a tag
   * without a row in `menuTable.ts` shows nothing.
   */
  menus?: Record<string, Record<string, string>>
  /** By backend and group: "order ORDER_SOURCE". Handlers read them with `dictionaryOf`. */
  dictionaries?: Record<string, DictionaryEntry[]>
  /**
   * Fills the area's records and changes those of others; the accounts of all areas stand by then. The dev server runs
   * it again over the same world after every edit, so it adds only what is missing (`??=`).
   */
  start?(world: World): void
  /** Fields to add to a user's log-in reply, such as flags that follow the area's records. */
  login?(user: PracticeUser, world: World): Partial<LoginReply> | undefined
  endpoints?: Record<string, Handler>
  /** Endpoints that another area owns. The area that starts last is asked first. */
  extends?: Record<string, Extension>
  /** Endpoints of the recycling backend that answer without the user's token. */
  open?: string[]
  /** Endpoints that answer with `okBody`, so that a test's refusal has that shape too. "sfa vlmVisit/" names a service. */
  nested?: string[]
  /** As a function where they, or what they hand over, come from the records. */
  links?: Link[] | ((world: World) => Link[])
  /** Codes to scan, shown as text and picture. */
  codes?: Code[] | ((world: World) => Code[])
}

/** The areas by name; an error stands for a file that could not be loaded. */
export type AreaFiles = Record<string, Area | Error>
