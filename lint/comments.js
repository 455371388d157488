export const disableSaysWhy = {
  meta: { type: 'problem', schema: [], messages: { why: 'Say why, behind the name of the rule: "-- the reason".' } },
  create: context => ({
    Program(program) {
      for (const { value, loc } of [...program.comments, ...(program.templateBody?.comments ?? [])]) {
        if (!/^\s*eslint(-disable\S*(\s|$)|\s+\S+\s*:)/.test(value)) continue
        if (/^\s*\S+\s+[^\s-][^]*\s--\s+\S/.test(value)) continue
        // Reported just before the comment, or one that disables everything would silence this too.
        context.report({ loc: { line: loc.start.line, column: -1 }, messageId: 'why' })
      }
    },
  }),
}
