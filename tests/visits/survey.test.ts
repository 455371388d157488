import { expect, test } from 'vitest'
import { choiceText, readChoice, readSurvey, surveyFields, tapped } from '@/customerVisit/survey/answers'
import { sections, type ChoiceQuestion } from '@/customerVisit/survey/questions'

const question = (name: string) =>
  sections.flatMap(({ questions }) => questions).find(each => each.name === name) as ChoiceQuestion

test.each<[string, string | null | undefined, string[], string]>([
  ['s3', 'Karsto', ['Karsto'], ''],
  ['s3', '其他,骆驼', ['其他'], '骆驼'],
  ['s3', '其他,骆驼,理士', ['其他'], '骆驼,理士'],
  ['s3', '骆驼', [], '骆驼'],
  ['s3', '骆驼,风帆', [], '骆驼,风帆'],
  ['s3', '瓦尔塔,风帆', ['瓦尔塔'], '风帆'],
  ['s5', '利润更高,厂家有奖励', ['利润更高', '厂家有奖励'], ''],
  ['s5', '利润更高,其他,送货快', ['利润更高', '其他'], '送货快'],
  ['s5', '利润更高,送货快,其他', ['利润更高'], '送货快,其他'],
  ['s5', '利润更高,厂家有奖励,其他', ['利润更高', '厂家有奖励'], '其他'],
  ['s5', '其他,其他', ['其他'], '其他'],
  ['s5', '其他,,送货快', ['其他'], ',送货快'],
  ['s5', '', [], ''],
  ['s9', '电导仪,防电叉', ['电导仪', '防电叉'], ''],
  ['s9', null, [], ''],
  ['s7', undefined, [], ''],
])('%s "%s" means %j and "%s", and is stored so again', (name, stored, chosen, free) => {
  const answer = readChoice(question(name), stored)
  expect(answer).toEqual({ chosen, free })
  expect(choiceText(question(name), answer)).toBe(stored ?? '')
})

test('answers go out in the order of the list, whatever was tapped first', () => {
  const reasons = question('s5')
  const chosen = ['其他', '利润更高', '门店要求主推'].reduce<string[]>((now, tap) => tapped(reasons, now, tap), [])
  expect(choiceText(reasons, { chosen, free: '' })).toBe('利润更高,其他')
  expect(tapped(reasons, chosen, '其他')).toEqual(['利润更高'])
  expect(tapped(question('s3'), ['风帆'], 'Karsto')).toEqual(['Karsto'])
})

test('a stored 0 is an answer, a photo "0" is none', () => {
  const survey = readSurvey({ s1: 0, s2: '0', s8: null, s15: '0', s61: 9142 })
  expect(surveyFields(survey)).toMatchObject({ s1: '0', s2: '0', s8: '', s15: '', s61: '9142', s62: '', s3: '' })
})
