/*
 * Checks, through a drawn page and its typing helper, that a parcel sheet which is closed and
 * opened again has forgotten the item name typed before.
 */
import { expect, test } from 'vitest'
import { h, nextTick, ref } from 'vue'
import { drawPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import ShipmentParcelSheet from './shipment-parcel-sheet.vue'

useStandIn()

test("a recipient's sheet does not start from the parcel that was typed for another", async () => {
  const show = ref(true)
  const { screen, type } = drawPage(() =>
    h(ShipmentParcelSheet, { show: show.value, parcel: null, recipientLabel: '' }),
  )
  await type('物品名称', '茶壶')
  // Each change gets its own tick, or the sheet would never render as hidden.
  for (const isShown of [false, true]) {
    show.value = isShown
    await nextTick()
  }
  expect(screen.querySelector('input')?.value).toBe('')
})
